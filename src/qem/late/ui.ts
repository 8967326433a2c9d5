export { StorageTabs } from "../storage/browsing/storage-tabs";
export * from "../ui";
