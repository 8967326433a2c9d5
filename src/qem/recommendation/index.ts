export { Recommendation } from "./recommendation";
