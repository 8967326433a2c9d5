export { StorageFileSystem } from "./browsing/storage-file-system";
