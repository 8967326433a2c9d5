export { AbstractUpdateService } from "./abstract-update-service";
export { BrowserUpdateService } from "./browser-update-service";
export { CartItemValidator } from "./cart-item-validator";
export { onDataRenewed } from "./data-renewed";
export { projectValidator } from "./project-validator";
export { Update } from "./update";
export { UpdateService } from "./update-service";
export { UpdateValidationProblem } from "./validation";
