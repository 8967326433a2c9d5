import { component, input } from "../../utils/bridge/marks";
import { AbstractResourcePanel, type AnyResourceList } from "./AbstractResourcePanel";

/** The cliparts, the frames or the backgrounds. */
@component({ controllerAs: "panel", templateUrl: "ResourcePanel.ng.html" })
export class ResourcePanel extends AbstractResourcePanel<AnyResourceList> {
  @input() type!: string;
  @input() action!: string;

  protected createResourceList(element: HTMLElement): AnyResourceList {
    const { LayoutList, ClipartList, DecoEffectList, BackgroundList } = qem.composer;
    const lists = { Layout: LayoutList, Clipart: ClipartList, DecoEffect: DecoEffectList };
    return new (lists[this.type as keyof typeof lists] ?? BackgroundList)(element);
  }
}
