import { addTemplates } from "../../services/templateCache";
import "../../shared/buttons/SvgIcon";
import "./FullscreenService";
import "./fullscreen.css";

addTemplates(import.meta.glob("./*.ng.html", { query: "?raw", import: "default", eager: true }));
