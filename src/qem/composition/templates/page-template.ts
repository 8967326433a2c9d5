import type { InsetsRecord } from "@/nuvel/core/geometry";
import { Permissions, type PermissionsRecord } from "../model/permissions";
import { Layer } from "../page/layer";
import { Page } from "../page/page";
import { PageBackground, type PageBackgroundRecord } from "../page/page-background";
import { ElementTemplate, type ElementTemplateRecord } from "./element-template";
import type { Formula, TemplateVariables } from "./template-variables";
import { TooltipTemplate, type TooltipTemplateRecord } from "./tooltip-template";

interface LayerTemplateRecord {
  readonly permissions?: PermissionsRecord;
  readonly elements?: readonly ElementTemplateRecord[];
}

export interface PageTemplateRecord {
  /** True for the page indexes that the template serves. */
  readonly mapping: Formula;
  readonly id: string;
  readonly width: Formula;
  readonly height: Formula;
  readonly permissions?: PermissionsRecord | null;
  readonly layers?: readonly LayerTemplateRecord[] | null;
  readonly background?: PageBackgroundRecord | null;
  readonly textConstraints?: InsetsRecord | null;
  readonly defaultZoom?: boolean | null;
  readonly tags?: readonly string[] | null;
  readonly tooltips?: readonly TooltipTemplateRecord[] | null;
}

export class PageTemplate {
  private readonly layers;

  constructor(private readonly record: PageTemplateRecord) {
    this.layers = (record.layers ?? []).map(({ permissions, elements = [] }) => ({
      permissions,
      elements: elements.map(ElementTemplate.fromObject),
    }));
  }

  static fromObject(record: PageTemplateRecord): PageTemplate {
    return new PageTemplate(record);
  }

  matches(variables: TemplateVariables): boolean {
    return Boolean(variables.evaluate(this.record.mapping));
  }

  createPage(variables: TemplateVariables): Page {
    const { permissions, background, textConstraints, defaultZoom, tags, tooltips } = this.record;
    const size = variables.getSize(this.record);
    const layers = this.layers.map((layer) => {
      const elements = layer.elements.map((template) => template.createElement(variables));
      return new Layer(Permissions.fromObject(layer.permissions), elements);
    });
    return new Page(
      nuvel.UUID.randomUUID(),
      size,
      size,
      [],
      defaultZoom ?? false,
      textConstraints && nuvel.Insets.fromObject(textConstraints),
      Permissions.fromObject(permissions),
      layers,
      background && PageBackground.fromObject(background),
      tags ?? [],
      tooltips?.map((tooltip) => TooltipTemplate.createTooltip(tooltip, variables)),
    );
  }

  toObject(): PageTemplateRecord {
    const lacking = { permissions: null, layers: null, background: null, textConstraints: null };
    return { ...lacking, defaultZoom: null, tags: null, tooltips: null, ...this.record };
  }
}
