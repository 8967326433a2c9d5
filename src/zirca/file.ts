/*
 * Tells which file features the platform has, and reads blobs or parts of them as promises. The
 * four public readers differ only in the `FileReader` method that they hand to `readFile`, which
 * does the slicing, settling and cancelling. The answer about the `File` constructor is kept for
 * the life of the module.
 */
import type { CancelToken } from "./async";

export function hasBlob(): boolean {
  return typeof Blob === "function";
}

export function hasFile(): boolean {
  return typeof File === "function";
}

export function hasFileReader(): boolean {
  return typeof FileReader === "function";
}

/**
 * Undefined until the first try. A false answer is kept as well, since `??=` only replaces null
 * and undefined, so the platform is tried, and warned about, at most once.
 */
let fileConstructorWorks: boolean | undefined;

/** Whether the program can make files with a name and a time of last change. */
export function hasFileConstructor(): boolean {
  fileConstructorWorks ??= hasFile() && tryFileConstructor();
  return fileConstructorWorks;
}

function tryFileConstructor(): boolean {
  try {
    const file = new File([Uint8Array.of(1)], "test.txt", { lastModified: 2 });
    if (file.name === "test.txt" || file.lastModified === 2) return true;
    console.warn(
      "Platform has non-standard File constructor. Unable to manually create file objects!",
    );
  } catch (error) {
    console.warn(`Platform does not support manual creation of file objects! ${error}`);
  }
  return false;
}

export interface ReadFileOptions {
  /** The first byte; a negative position counts from the end. */
  readonly start?: number | null;
  /** The byte after the last. */
  readonly end?: number | null;
  readonly cancelToken?: CancelToken | null;
}

export function readFileAsArrayBuffer(file: Blob, options?: ReadFileOptions): Promise<ArrayBuffer> {
  return readFile(file, options, (reader, part) => reader.readAsArrayBuffer(part));
}

/** A text with one unit for each byte. */
export function readFileAsBinaryString(file: Blob, options?: ReadFileOptions): Promise<string> {
  return readFile(file, options, (reader, part) => reader.readAsBinaryString(part));
}

export function readFileAsDataURL(file: Blob, options?: ReadFileOptions): Promise<string> {
  return readFile(file, options, (reader, part) => reader.readAsDataURL(part));
}

export function readFileAsText(file: Blob, options?: ReadFileOptions): Promise<string> {
  return readFile(file, options, (reader, part) => reader.readAsText(part));
}

function readFile<Result extends string | ArrayBuffer>(
  file: Blob,
  { start, end, cancelToken }: ReadFileOptions = {},
  read: (reader: FileReader, part: Blob) => void,
): Promise<Result> {
  return new Promise((resolve, reject) => {
    let reader: FileReader | null = new FileReader();
    // A cancel token can live long, and must not keep the bytes with it.
    const release = () => {
      // Returns the reader so that callers can still take its result or error, or abort it, after
      // the shared variable is cleared.
      const released = reader!;
      released.onload = null;
      released.onerror = null;
      reader = null;
      return released;
    };
    reader.onload = () => resolve(release().result as Result);
    reader.onerror = () => reject(release().error);
    void cancelToken?.promise.then((reason) => {
      // The read has already settled, so a late cancellation has nothing to stop.
      if (reader === null) return;
      release().abort();
      reject(reason);
    });

    // Null counts as not given. With size 4, a start of -1 and no end give `slice(-1, 4)`, the
    // last byte. The type is passed on because a slice has none by default, and data URLs contain
    // it.
    const isPart = typeof start === "number" || typeof end === "number";
    read(reader, isPart ? file.slice(start ?? 0, end ?? file.size, file.type) : file);
  });
}
