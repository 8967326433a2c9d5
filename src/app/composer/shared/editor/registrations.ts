// The editor's small widgets, which AngularJS templates place by the names of their elements.
import "./ApplyLayoutInfo";
import "./ButtonPagecount";
import "./PageCountPopup";
import "./ToolbarLabel";
