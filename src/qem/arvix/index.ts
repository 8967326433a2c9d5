export { Arranger, InternalArrangementError } from "./arranger";
export { BookWizard } from "./book-wizard";
export { PictureQuantity, Strategy, ThemePicture } from "./settings";
export { ThemeList, ThemeListItem } from "./widgets/theme-list";
export { WizardStrategy } from "./widgets/wizard-strategy";
