export { Album, AlbumItem, AlbumStatistics } from "./album";
export { AlbumCustomization, Comment, Permission, Rating } from "./details";
export { MyPhotos } from "./my-photos";
