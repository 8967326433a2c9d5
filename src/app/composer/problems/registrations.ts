import { addTemplates } from "../../services/templateCache";
import "../ComposerService";
import "./ProblemsButton";
import "./ProblemsDialog";
import "./problems.css";

addTemplates(import.meta.glob("./*.ng.html", { query: "?raw", import: "default", eager: true }));
