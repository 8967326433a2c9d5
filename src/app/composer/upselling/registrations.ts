import { addTemplates } from "../../services/templateCache";
import "../../shop/options/platformWidgets.css";
import "../ComposerService";
import "./UpsellingDialog";
import "./UpsellingService";
import "./upselling.css";

addTemplates(import.meta.glob("./*.ng.html", { query: "?raw", import: "default", eager: true }));
