import { addTexts } from "./addTexts";
import { canvas } from "./canvas";
import { checkout } from "./checkout";
import { composer } from "./composer";
import { curation } from "./curation";
import { editorControls } from "./editorControls";
import { editorDialogs } from "./editorDialogs";
import { editorFrame } from "./editorFrame";
import { olderDesigns } from "./olderDesigns";
import { olderEditorDialogs } from "./olderEditorDialogs";
import { olderEditorPage } from "./olderEditorPage";
import { olderEditorWidgets } from "./olderEditorWidgets";
import { onlineStorage } from "./onlineStorage";
import { panels } from "./panels";
import { pictureLists } from "./pictureLists";
import { pictureSelection } from "./pictureSelection";
import { prints } from "./prints";
import { printsScreen } from "./printsScreen";
import { projects } from "./projects";
import { simpleBook } from "./simpleBook";
import { upload } from "./upload";
import { wizards } from "./wizards";

// The texts that come behind the first screen, with the rest of the older libraries.
addTexts([
  canvas,
  checkout,
  composer,
  curation,
  editorControls,
  editorDialogs,
  editorFrame,
  olderDesigns,
  olderEditorDialogs,
  olderEditorPage,
  olderEditorWidgets,
  onlineStorage,
  panels,
  pictureLists,
  pictureSelection,
  prints,
  printsScreen,
  projects,
  simpleBook,
  upload,
  wizards,
]);
