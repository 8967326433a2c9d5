/** 64 by 32 pixels, red on the left and blue on the right. */
const plain = Buffer.from(
  "/9j/4AAQSkZJRgABAQAAAQABAAD/2wCEAAMDAwMDAwMDAwMEBAQEBAYFBQUFBgkGBwYHBgkOCAoICAoIDgwPDAsMDwwWEQ8PERYZFRQVGR4bGx4mJCYyMkMBAwMDAwMDAwMDAwQEBAQEBgUFBQUGCQYHBgcGCQ4ICggICggODA8MCwwPDBYRDw8RFhkVFBUZHhsbHiYkJjIyQ//AABEIACAAQAMBEQACEQEDEQH/xABNAAEBAAAAAAAAAAAAAAAAAAAABxABAAAAAAAAAAAAAAAAAAAAAAEBAQEAAAAAAAAAAAAAAAAAAAkHEQEAAAAAAAAAAAAAAAAAAAAA/9oADAMBAAIRAxEAPwCHscUAAAARxWZMoAABY0mVNQAAEcVmTKAAAWNJlTUAABHFZkygAAFjSZU1AAARxWZMoAAB/9k=",
  "base64",
);

const segment = (marker: number, content: Buffer) => {
  const head = Buffer.alloc(4);
  head.writeUInt16BE(marker, 0);
  head.writeUInt16BE(content.length + 2, 2);
  return Buffer.concat([head, content]);
};

/** A TIFF directory with the one tag "orientation", big endian. */
const exif = (orientation: number) => {
  const tag = Buffer.from(
    "Exif\0\0MM\0\x2a\0\0\0\x08\0\x01\x01\x12\0\x03\0\0\0\x01\0\0\0\0\0\0\0\0",
    "latin1",
  );
  tag.writeUInt16BE(orientation, 24);
  return segment(0xffe1, tag);
};

export const profile = segment(0xffe2, Buffer.from("ICC_PROFILE\0\x01\x01a profile", "latin1"));

/** A JPEG as a phone makes it, held upright: it carries an orientation and a colour profile. */
export const photo = new Uint8Array(
  Buffer.concat([plain.subarray(0, 2), exif(6), profile, plain.subarray(2)]),
);
