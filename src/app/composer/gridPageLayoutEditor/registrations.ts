import { addTemplates } from "../../services/templateCache";
import "../../shared/buttons/SvgIcon";
import "../../shared/price/PriceInfo";
import "../pictures/registrations";
import "../problems/registrations";
import "../shared/editor/EditorComponent";
import "./GridPageLayoutEditor";
import "./gridPageLayoutEditor.css";

addTemplates(import.meta.glob("./*.ng.html", { query: "?raw", import: "default", eager: true }));
