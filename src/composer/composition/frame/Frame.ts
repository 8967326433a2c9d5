import { IllegalArgumentError } from "@/zirca/errors";
import type { URI } from "@/zirca/URI";
import { isSlicedFrameJSON, SlicedFrame, type SlicedFrameJSON } from "./SlicedFrame";
import { isUniformFrameJSON, UniformFrame, type UniformFrameJSON } from "./UniformFrame";

export type FrameJSON = SlicedFrameJSON | UniformFrameJSON;

/** The decoration of a picture element, which also decides the sizes that the element may take. */
export type Frame = SlicedFrame | UniformFrame;

export const Frame = {
  /** URLs in the record may be relative to `baseURI`. */
  fromJSON(json: FrameJSON, baseURI?: URI | string | null): Frame {
    if (isUniformFrameJSON(json)) return UniformFrame.fromJSON(json, baseURI);
    if (isSlicedFrameJSON(json)) return SlicedFrame.fromJSON(json, baseURI);
    throw new IllegalArgumentError(`Unsupported frame JSON: ${JSON.stringify(json)}`);
  },
} as const;
