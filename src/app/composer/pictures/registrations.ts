import { addTemplates } from "../../services/templateCache";
import "../../shared/online/OfflineBox";
import "../shared/pictureList/FileBrowseButton";
import "../shared/pictureList/ItemsPerLineSelector";
import "../shared/pictureList/MultiSelectionHelp";
import "../shared/pictureList/SortOrderSelector";
import "../shared/pictureList/ToggleSelectionButton";
import "./dialog/LocalFileSelector";
import "./dialog/PictureSource";
import "./ImageSelectionPopOver";
import "./ImageSelectionService";
import "./PictureList";
import "./SelectedImagesList";
import "./dialog/folderBrowser.css";
import "./dialog/imageSelectionDialog.css";
import "./dialog/pictureSource.css";

addTemplates(import.meta.glob("./**/*.ng.html", { query: "?raw", import: "default", eager: true }));
