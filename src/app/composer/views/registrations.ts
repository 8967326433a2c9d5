import { addTemplates } from "../../common/templates/templateCache";
import "../ComposerService";
import "./ViewList";
import "./views.css";

addTemplates(import.meta.glob("./*.ng.html", { query: "?raw", import: "default", eager: true }));
