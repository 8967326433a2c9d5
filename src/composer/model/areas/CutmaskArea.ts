import { ImageArea } from "./ImageArea";

/** An image that is not drawn in its own place, but as the mask of the areas that name it. */
export class CutmaskArea extends ImageArea {}
