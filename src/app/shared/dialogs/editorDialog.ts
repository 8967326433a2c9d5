import type { DialogOptions } from "../../services/dialog/DialogService";

/** The options that open a centred dialog of one component, whose heading has the id "TAG-title". */
export function editorDialog(tag: string, data?: object): DialogOptions {
  return {
    template: `<${tag}></${tag}>`,
    plain: true,
    center: true,
    ariaLabelledById: `${tag}-title`,
    data,
  };
}
