import { addTemplates } from "../../services/templateCache";
import "../ComposerService";
import "./ViewList";
import "./views.css";

addTemplates(import.meta.glob("./*.ng.html", { query: "?raw", import: "default", eager: true }));
