import { addTemplates } from "../../services/templateCache";
import "../../shared/buttons/SvgIcon";
import "./Cropper";
import "./PictureEditorAdjustments";
import "./PictureEditorDialog";
import "./PictureEditorEffects";
import "./pictureEditor.css";

addTemplates(import.meta.glob("./*.ng.html", { query: "?raw", import: "default", eager: true }));
