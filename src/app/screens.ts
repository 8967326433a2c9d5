// Both screen frameworks with all that the first screen needs of them, as one script.
import "./registrations";

export { AppModule } from "./AppModule";
export { startFrameworks } from "./startup/frameworks";
