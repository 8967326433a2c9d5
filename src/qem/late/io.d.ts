export * from "../io";
export * from "../storage/io";
