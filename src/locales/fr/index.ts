import { application } from "./application";
import { cart } from "./cart";
import { checkout } from "./checkout";
import { composer } from "./composer";
import { curation } from "./curation";
import { device } from "./device";
import { dialogs } from "./dialogs";
import { editorControls } from "./editorControls";
import { editorDialogs } from "./editorDialogs";
import { editorFrame } from "./editorFrame";
import { errors } from "./errors";
import { keepTogether } from "./keepTogether";
import { navigation } from "./navigation";
import { olderDesigns } from "./olderDesigns";
import { olderEditorDialogs } from "./olderEditorDialogs";
import { olderEditorPage } from "./olderEditorPage";
import { olderEditorWidgets } from "./olderEditorWidgets";
import { onlineStorage } from "./onlineStorage";
import { panels } from "./panels";
import { pictureLists } from "./pictureLists";
import { pictureSelection } from "./pictureSelection";
import { platform } from "./platform";
import { prints } from "./prints";
import { printsScreen } from "./printsScreen";
import { projects } from "./projects";
import { services } from "./services";
import { settings } from "./settings";
import { shared } from "./shared";
import { shop } from "./shop";
import { simpleBook } from "./simpleBook";
import { toolkit } from "./toolkit";
import { update } from "./update";
import { upload } from "./upload";
import { user } from "./user";
import { widgets } from "./widgets";
import { wizards } from "./wizards";

/** The texts on screen by message key. Each subject has a file of its own. */
const subjects: readonly Readonly<Record<string, string>>[] = [
  application,
  cart,
  checkout,
  composer,
  curation,
  device,
  dialogs,
  editorFrame,
  editorControls,
  editorDialogs,
  errors,
  navigation,
  olderDesigns,
  olderEditorDialogs,
  olderEditorPage,
  olderEditorWidgets,
  onlineStorage,
  panels,
  pictureLists,
  pictureSelection,
  platform,
  printsScreen,
  prints,
  projects,
  services,
  settings,
  shared,
  shop,
  simpleBook,
  toolkit,
  update,
  upload,
  user,
  widgets,
  wizards,
];

// One table is filled key by key: spreading one into another takes a phone three times as long.
const messages: Record<string, string> = {};
for (const texts of subjects) {
  for (const [key, text] of Object.entries(texts)) messages[key] = keepTogether(text);
}
nuvel.localizedMessages["fr"] = messages;
