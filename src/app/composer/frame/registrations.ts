import { addTemplates } from "../../services/templateCache";
import "./DragOver";
import "./NaviContainer";
import "./SlideOut";

addTemplates(import.meta.glob("./*.ng.html", { query: "?raw", import: "default", eager: true }));
