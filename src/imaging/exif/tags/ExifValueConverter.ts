import type { ExifRawValue } from "./ExifTagType";

/**
 * Turns a tag's raw value into the form in which the application uses it, and back. A file may store
 * a tag in another type than its own, so `fromRaw` must bear any list of values.
 */
export interface ExifValueConverter<Raw extends ExifRawValue, Value> {
  fromRaw(raw: Raw): Value;
  toRaw(value: Value): Raw;
}
