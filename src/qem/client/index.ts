export { get } from "./client";
export { ClientCheck } from "./client-check";
export { HTMLClient } from "./html-client";
