export { UserEvent, UserEvents } from "./user-events";
