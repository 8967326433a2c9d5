export { Database } from "./database";
export { Distribution } from "./distribution";
export { Generator } from "./generator";
