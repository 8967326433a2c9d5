// Definitions and stored designs may name every kind of provider: each registers itself.
import "./providers/DeprecatedAutoLayoutProvider";
import "./providers/DoublePageLayoutProvider";
import "./providers/OvraPrintLayoutProvider";
import "./providers/SimpleBookLayoutProvider";
import "./providers/SinglePageLayoutProvider";

export { PageLayoutProvider, type PageLayoutProviderJSON } from "./PageLayoutProvider";
