import { addTemplates } from "../../services/templateCache";
import "../../shared/buttons/SvgIcon";
import "../../shared/popover/PopOverToggle";
import "../../shared/sliders/ValueSlider";
import "../shared/pictureList/ItemsPerLineSelector";
import "./LayoutPanel";
import "./ResourcePanel";
import "./resources.css";

addTemplates(import.meta.glob("./*.ng.html", { query: "?raw", import: "default", eager: true }));
