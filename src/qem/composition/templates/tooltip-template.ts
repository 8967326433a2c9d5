import type { LocalizedTexts } from "@/nuvel/core/text/localized-string";
import { ANCHORS, normalizeAnchor, Tooltip } from "../model/tooltip";
import type { Formula, TemplateVariables } from "./template-variables";

export interface TooltipTemplateRecord {
  readonly label: LocalizedTexts;
  readonly arrowDirection?: string;
  readonly anchor?: string;
  readonly x?: Formula;
  readonly y?: Formula;
}

export const TooltipTemplate = {
  ANCHORS,
  normalizeAnchor,

  createTooltip(record: TooltipTemplateRecord, variables: TemplateVariables): Tooltip {
    const { label, arrowDirection = "TOP", anchor, x = 0, y = 0 } = record;
    const text = nuvel.LocalizedString.fromObject(label).get();
    return new Tooltip(text, arrowDirection, normalizeAnchor(anchor), variables.getPoint({ x, y }));
  },
};
