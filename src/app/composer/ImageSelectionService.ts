import { service } from "../utils/bridge/marks";

@service()
export class ImageSelectionService {}
