import type { CurationBridge } from "@/picture/curationBridge";
import { _osx } from "../../../utils/globals";

export function getCurationBridge(): CurationBridge {
  if (!_osx || !("storyoCuration" in _osx)) throw new Error("Curation needs the iOS container");
  return _osx as typeof _osx & CurationBridge;
}
