export { Session, session } from "./session";
export { Update, update } from "./update";
