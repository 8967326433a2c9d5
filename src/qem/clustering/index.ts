export { Clustering } from "./clustering";
export { Data } from "./data";
