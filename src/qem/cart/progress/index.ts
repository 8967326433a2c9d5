export { AbstractUpload } from "./abstract-upload";
export { ReservePictures } from "./reserve-pictures";
export { stoppable } from "./stoppable";
export { CartItemsUploadStep, CartItemUploadStep } from "./upload-items";
export { AbstractUploadPictures, createPreview, UploadPictures } from "./upload-pictures";
export { UploadTexts } from "./upload-texts";
export { CartItemUpload, CartUpload, ItemsUpload } from "./uploads";
