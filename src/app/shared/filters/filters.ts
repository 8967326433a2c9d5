import { filter } from "../../utils/bridge/marks";
import "./formatBytes";
import "./formatPrice";
import "./localizeDate";

filter(nuvel.message, "message");
filter(
  (object: object | null | undefined) => Object.keys(object ?? {}).length > 0,
  "hasProperties",
);
filter((text: string | null | undefined) => text?.trim(), "trim");
