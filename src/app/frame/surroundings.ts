// What the frame shows beside the screens. In a browser it comes behind the first one.
import "./laterTemplates";
import "../update/dialog/UpdateDialog";
import "./side/SideNavigation";
