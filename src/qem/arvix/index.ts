export { Arranger, countInnerPages, InternalArrangementError } from "./arranger";
export { BookWizard } from "./book-wizard";
export { PictureQuantity, Strategy, ThemePicture } from "./settings";
export { BookCoverPictureList } from "./widgets/book-cover-picture-list";
export { fillWithSamples } from "./widgets/sample-pictures";
export { ThemeList, ThemeListItem } from "./widgets/theme-list";
export { WizardStrategy } from "./widgets/wizard-strategy";
