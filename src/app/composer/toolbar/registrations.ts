import { addTemplates } from "../../services/templateCache";
import "../ComposerService";
import "./ButtonAction";
import "./ButtonPicturePreview";
import "./LargeToolbar";
import "./projectButtons";
import "./ToolbarMenuSnapping";
import "./ToolbarTabs";
import "./icons";
import "./toolbar.css";

addTemplates(import.meta.glob("./*.ng.html", { query: "?raw", import: "default", eager: true }));
