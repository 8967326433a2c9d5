// Paths are made of ids alone: a title never reaches the file system.

const PICTURES_DIR_NAME = "pictures";
const PATH_SEPARATOR = "/";

/** A project exists exactly when this file does. */
export const buildProjectInfoFilename = (id: string) => `${id}.json`;

export const buildProjectJsonFilename = (id: string) => `${id}${PATH_SEPARATOR}project.json`;

/** In the project's folder, so that no copy is listed, and all of them are deleted with it. */
export const buildCopyFilename = (path: string) => path.replace(/\.json$/, "/copy.json");

export const buildProjectPicturesDirName = (id: string) =>
  [id, PICTURES_DIR_NAME, ""].join(PATH_SEPARATOR);

export const getFileNameFromPath = (path: string) =>
  path.slice(path.lastIndexOf(PATH_SEPARATOR) + 1);
