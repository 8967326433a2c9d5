import { addTemplates } from "../../common/templates/templateCache";

addTemplates(import.meta.glob("./*.ng.html", { query: "?raw", import: "default", eager: true }));
