import type { URI } from "@/zirca/URI";
import {
  type AbstractBackground,
  type BackgroundImages,
  getBackgroundKind,
  type TypedBackgroundJSON,
} from "./AbstractBackground";
import type { ColorBackgroundJSON } from "./ColorBackground";
import type { GradientBackgroundJSON } from "./GradientBackground";
import type { ImageBackgroundJSON } from "./ImageBackground";
// Whoever reads backgrounds needs every kind registered.
import "./ColorBackground";
import "./GradientBackground";
import "./ImageBackground";

export type BackgroundJSON =
  ColorBackgroundJSON | GradientBackgroundJSON | ImageBackgroundJSON | TypedBackgroundJSON;

export type Background = AbstractBackground;

export const Background = {
  /** URLs in the record may be relative to `baseURI`; an image given by id needs `designElements`. */
  fromJSON(
    json: BackgroundJSON,
    baseURI?: URI | string | null,
    designElements?: BackgroundImages | null,
  ): Background {
    return getBackgroundKind(json.type).fromJSON(json, baseURI, designElements);
  },
} as const;
