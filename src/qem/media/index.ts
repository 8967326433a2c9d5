export * as actions from "./actions";
export { AddToPictureConsumerButton } from "./add-to-picture-consumer-button";
export type { PictureConsumer } from "./picture-consumer";
export { PictureEntryContextBox } from "./picture-entry-context-box";
export { PictureList } from "./picture-list";
export { PictureListItem } from "./picture-list-item";
export { PicturePreview } from "./picture-preview";
export { PictureListSortOrder } from "./sort-order";
