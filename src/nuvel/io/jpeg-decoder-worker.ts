import { type DecodingTask, decodeJpeg } from "./decode-jpeg";

// Answers with the decoded picture, or with the text of the failure.
addEventListener("message", ({ data }: MessageEvent<DecodingTask>) => {
  decodeJpeg(data).then(
    (decoded) => postMessage(decoded, { transfer: [decoded.pixels.buffer] }),
    (error) => postMessage(String(error)),
  );
});
