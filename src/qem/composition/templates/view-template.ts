import type { InsetsRecord } from "@/nuvel/core/geometry";
import type { LocalizedTexts } from "@/nuvel/core/text/localized-string";
import { Permissions, type PermissionsRecord } from "../model/permissions";
import { Transition } from "../model/transition";
import { View } from "../model/view";
import { type PageSide, ViewPage } from "../model/view-page";
import { ViewResource } from "../model/view-resource";
import type { Formula, TemplateVariables } from "./template-variables";
import { TooltipTemplate, type TooltipTemplateRecord } from "./tooltip-template";

interface ViewPageTemplateRecord {
  readonly pageIndex: Formula;
  readonly x: Formula;
  readonly y: Formula;
  readonly side?: PageSide;
  readonly bleedInsets?: InsetsRecord;
}

interface ViewResourceTemplateRecord {
  readonly tiles: readonly {
    readonly area: Readonly<Record<"x" | "y" | "width" | "height", Formula>>;
    readonly location: string;
  }[];
}

export interface ViewTemplateRecord {
  /** True for the view indexes that the template serves. */
  readonly mapping: Formula;
  readonly id: string;
  readonly width: Formula;
  readonly height: Formula;
  readonly title?: LocalizedTexts | null;
  readonly titleExpression?: Formula | null;
  readonly viewPages: readonly ViewPageTemplateRecord[];
  readonly background?: ViewResourceTemplateRecord | null;
  readonly overlay?: ViewResourceTemplateRecord | null;
  readonly bleedOverlay?: ViewResourceTemplateRecord | null;
  readonly permissions?: PermissionsRecord | null;
  readonly tooltips?: readonly TooltipTemplateRecord[] | null;
  readonly clipPath?: string | null;
}

export class ViewPageTemplate {
  constructor(private readonly record: ViewPageTemplateRecord) {}

  getPageIndex(variables: TemplateVariables): number {
    return variables.getNumber(this.record.pageIndex);
  }

  createViewPage(variables: TemplateVariables, pageId: string): ViewPage {
    const position = variables.getPoint(this.record).toObject();
    return ViewPage.fromObject({ ...this.record, ...position, pageId });
  }
}

export class ViewTemplate {
  constructor(private readonly record: ViewTemplateRecord) {}

  static fromObject(record: ViewTemplateRecord): ViewTemplate {
    return new ViewTemplate(record);
  }

  matches(variables: TemplateVariables): boolean {
    return Boolean(variables.evaluate(this.record.mapping));
  }

  getViewPageCount(): number {
    return this.record.viewPages.length;
  }

  getViewPageTemplate(index: number): ViewPageTemplate {
    return new ViewPageTemplate(this.record.viewPages[index]);
  }

  createView(variables: TemplateVariables, viewPages: readonly ViewPage[]): View {
    const { id, background, overlay, bleedOverlay, permissions, clipPath, tooltips } = this.record;
    return new View(
      nuvel.UUID.randomUUID(),
      variables.getSize(this.record),
      this.getCaption(variables),
      viewPages,
      id,
      background && createResource(background, variables),
      overlay && createResource(overlay, variables),
      bleedOverlay && createResource(bleedOverlay, variables),
      Permissions.fromObject(permissions),
      false,
      false,
      new Transition("none", "none"),
      clipPath ? new nuvel.graphics.Path(clipPath) : null,
      tooltips?.map((tooltip) => TooltipTemplate.createTooltip(tooltip, variables)),
    );
  }

  private getCaption(variables: TemplateVariables): string {
    const { title, titleExpression } = this.record;
    if (title && Object.values(title).some(Boolean)) {
      const text = nuvel.LocalizedString.fromObject(title).get();
      if (text || !titleExpression) return text;
    }
    return String(variables.evaluate(titleExpression || "'View ' + i", { i: "viewIndex" }));
  }

  toObject(): ViewTemplateRecord {
    const titles = { titleExpression: null, title: null };
    const images = { background: null, overlay: null, bleedOverlay: null };
    return {
      ...titles,
      ...images,
      permissions: null,
      tooltips: null,
      clipPath: null,
      ...this.record,
    };
  }
}

function createResource({ tiles }: ViewResourceTemplateRecord, variables: TemplateVariables) {
  return ViewResource.fromObject({
    tiles: tiles.map(({ area, location }) => ({
      area: { ...variables.getPoint(area).toObject(), ...variables.getSize(area).toObject() },
      location,
    })),
  });
}
