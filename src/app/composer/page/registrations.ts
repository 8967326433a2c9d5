import { addTemplates } from "../../services/templateCache";
import "../../shared/dialogs/BleedInfoDialog";
import "../../shared/notices/PriceExpirationNotice";
import "../../shared/price/PriceInfo";
import "../frame/registrations";
import "../fullscreen/registrations";
import "../pictureEditor/registrations";
import "../pictures/registrations";
import "../problems/registrations";
import "../resources/registrations";
import "../shared/editor/EditorComponent";
import "../shared/editor/registrations";
import "../toolbar/registrations";
import "../upselling/registrations";
import "../views/registrations";
import "./composer.css";

addTemplates(import.meta.glob("./*.ng.html", { query: "?raw", import: "default", eager: true }));
