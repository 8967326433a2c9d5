import { AdjustmentFilter } from "./AdjustmentFilter";
import { BloomFilter, BlurFilter, GloomFilter, SharpenFilter } from "./BlurFilter";
import type { Filter } from "./Filter";
import {
  CinematicFilter,
  ColorizeFilter,
  GrayscaleFilter,
  HueShiftFilter,
  IsolateColorFilter,
  NegativeFilter,
  NighttimeFilter,
  SepiaFilter,
  TemperatureFilter,
} from "./kinds";

/**
 * The ready-made looks of the newer editors by name, in the order in which they are offered; use copies
 * of them. The name also ends the key of the text (`app.filters.NAME.title`, with "_" for a space). The
 * older editors have a table of their own. Loading this table registers every kind of filter.
 */
export const defaultFilters: Readonly<Record<string, Filter>> = {
  grayscale: new GrayscaleFilter(),
  sepia: new SepiaFilter(),
  dramatic: new AdjustmentFilter().setOptionValues({
    brightness: -7,
    contrast: 30,
    saturation: -32,
  }),
  moody: new AdjustmentFilter().setOption("saturation", -30),
  brighter: new AdjustmentFilter().setOption("brightness", 20),
  darker: new AdjustmentFilter().setOption("brightness", -20),
  "low contrast": new AdjustmentFilter().setOption("contrast", -30),
  "high contrast": new AdjustmentFilter().setOption("contrast", 25),
  sharpen: new SharpenFilter().setOptionValues({ sizeX: 8, sizeY: 8, sharpness: 30 }),
  colorful: new AdjustmentFilter().setOption("saturation", 40),
  cooler: new TemperatureFilter().setOption("temperature", -30),
  warmer: new TemperatureFilter().setOption("temperature", 30),
  "stylish pink": new ColorizeFilter().setOptionValues({ red: 255, green: 0, blue: 240, tint: 40 }),
  "stylish green": new ColorizeFilter().setOptionValues({ red: 0, green: 230, blue: 80, tint: 40 }),
  cinematic: new CinematicFilter().setOption("intensity", 100),
  "highlight colors": new IsolateColorFilter().setOption("intensity", 80),
  "color inversion": new HueShiftFilter().setOption("shift", 50),
  negative: new NegativeFilter(),
  nighttime: new NighttimeFilter().setOption("intensity", 80),
  blur: new BlurFilter().setOptionValues({ sizeX: 15, sizeY: 15 }),
  bloom: new BloomFilter().setOptionValues({ sizeX: 15, sizeY: 15 }),
  gloom: new GloomFilter().setOptionValues({ sizeX: 15, sizeY: 15 }),
};
