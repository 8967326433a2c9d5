import { IllegalArgumentError } from "@/zirca/errors";
import { selectFiles } from "@/zirca-ui/document";
import { Html5Picture, type PictureStatistics } from "../Html5Picture";
import type { LocalPicture } from "../LocalPicture";
import {
  MacContainerPicture,
  macContainerPictureAvailable,
  selectMacContainerFiles,
} from "../MacContainerPicture";

export enum SortOrder {
  NAME = "Name",
  CREATION_DATE = "CreationDate",
  UNSORTED = "Unsorted",
}

export interface SelectPicturesOptions {
  /** Called before each file, with its number from 1 on. */
  readonly onProgress?: (index: number, count: number) => void;
  /** Called for each picture as soon as it is read, in the order of the files. */
  readonly onPicture?: (picture: LocalPicture) => void;
  /** Called for each file that gives no picture; by default a warning tells of them. */
  readonly onWarning?: (fileName: string, error: unknown) => void;
  readonly multiple?: boolean;
  readonly sortOrder?: SortOrder;
  /** Saves time for pictures that need no lasting id. */
  readonly skipHash?: boolean;
}

/**
 * Safari turns an iPhone's photos (HEIC) into the first type that is named here, but may hand them over as they are where
 * any image will do. Other browsers would only hide them, and nobody would learn why.
 */
const accept = navigator.vendor.startsWith("Apple") ? "image/jpeg,image/png,image/webp" : "image/*";

type OnFinished = (pictures: LocalPicture[], statistics: PictureStatistics) => void;

/** Lets the user choose pictures of the device. Closing the chooser chooses none. */
export function selectPictures(onFinished: OnFinished, options: SelectPicturesOptions = {}): void {
  const { multiple = false, skipHash } = options;
  const statistics = { fileLoading: 0, metadataReading: 0, checksumCalculation: 0 };
  const finish = async <File extends { readonly name: string }>(
    files: readonly File[],
    create: (file: File) => Promise<LocalPicture>,
  ) => onFinished(await readPictures(files, create, options), statistics);

  if (macContainerPictureAvailable()) {
    const files = selectMacContainerFiles(multiple).catch((error) => {
      console.error("Unable to select pictures", error);
      return [];
    });
    void files.then((chosen) => finish(chosen, (file) => MacContainerPicture.create(file)));
    return;
  }
  selectFiles(
    (files) => void finish(files, (file) => Html5Picture.create(file, { skipHash, statistics })),
    accept,
    multiple,
  );
}

export function selectPicturesPromise(
  multiple?: boolean,
  onProgress?: SelectPicturesOptions["onProgress"],
  onWarning?: SelectPicturesOptions["onWarning"],
  sortOrder?: SortOrder,
  onPicture?: SelectPicturesOptions["onPicture"],
): Promise<LocalPicture[]> {
  return new Promise((resolve) => {
    selectPictures(resolve, { multiple, onProgress, onPicture, onWarning, sortOrder });
  });
}

/** One after another, so that only one file is in memory. */
async function readPictures<File extends { readonly name: string }>(
  files: readonly File[],
  create: (file: File) => Promise<LocalPicture>,
  { onProgress, onPicture, onWarning, sortOrder }: SelectPicturesOptions,
): Promise<LocalPicture[]> {
  const pictures: LocalPicture[] = [];
  for (const [index, file] of files.entries()) {
    onProgress?.(index + 1, files.length);
    try {
      const picture = await readPicture(file, create);
      pictures.push(picture);
      onPicture?.(picture);
    } catch (error) {
      if (onWarning) onWarning(file.name, error);
      else console.warn(`Error reading file ${file.name}`, error);
    }
  }
  return sortPictures(pictures, sortOrder);
}

async function readPicture<File extends { readonly name: string }>(
  file: File,
  create: (file: File) => Promise<LocalPicture>,
): Promise<LocalPicture> {
  const picture = await create(file).catch((error) => {
    throw new IllegalArgumentError(
      `Can not create picture from file: ${file.name}: ${error}`,
      error,
    );
  });
  const [width, height] = [picture.getWidth(), picture.getHeight()];
  if (!width || !height) {
    throw new IllegalArgumentError(`Invalid picture size: ${width}x${height}`);
  }
  return picture;
}

function sortPictures(
  pictures: LocalPicture[],
  sortOrder: SortOrder = SortOrder.NAME,
): LocalPicture[] {
  switch (sortOrder) {
    case SortOrder.NAME: {
      const { compare } = new Intl.Collator(undefined, { numeric: true });
      return pictures.sort((a, b) => compare(a.getName(), b.getName()));
    }
    case SortOrder.CREATION_DATE:
      return pictures.sort((a, b) => Number(a.getCreationDate()) - Number(b.getCreationDate()));
    case SortOrder.UNSORTED:
      return pictures;
  }
}
