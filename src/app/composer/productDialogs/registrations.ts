import { addTemplates } from "../../services/templateCache";
import "../../shared/buttons/SvgIcon";
import "../../shop/options/CartItemOptions";
import "../toolbar/ButtonAction";
import "./ProductOptionsDialog";
import "./ProductPreviewDialog";
import "./productDialogs.css";

addTemplates(import.meta.glob("./*.ng.html", { query: "?raw", import: "default", eager: true }));
