/** Bytes in memory of their own, as blobs and messages between threads take them. */
export type Bytes = Uint8Array<ArrayBuffer>;
