export { AbstractUpdateService } from "./abstract-update-service";
export { BrowserUpdateService } from "./browser-update-service";
export { CartItemValidator } from "./cart-item-validator";
export { projectValidator } from "./project-validator";
export { onDataRenewed } from "./renew-data";
export { Update } from "./update";
export { UpdateService } from "./update-service";
export { UpdateValidationProblem } from "./validation";
