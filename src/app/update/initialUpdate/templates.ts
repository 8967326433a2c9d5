import { addTemplates } from "../../services/templateCache";

addTemplates(import.meta.glob("./*.ng.html", { query: "?raw", import: "default", eager: true }));
