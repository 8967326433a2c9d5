// Definitions and stored designs may name every kind of provider: each registers itself.
import "./DeprecatedAutoLayoutProvider";
import "./DoublePageLayoutProvider";
import "./OvraPrintLayoutProvider";
import "./SimpleBookLayoutProvider";
import "./SinglePageLayoutProvider";
