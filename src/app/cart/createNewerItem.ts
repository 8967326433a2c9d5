import { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import type { VistrelXApp } from "../vrx/VistrelXApp";

/** An item of the newer editors whose design is still empty, and doesn't count as changed. */
export async function createNewerItem(
  product: qem.portfolio.Product,
  { locale, operatorId }: Pick<VistrelXApp, "locale" | "operatorId">,
): Promise<CompositionCartItem> {
  const item = new CompositionCartItem(0, product, 1);
  const project = await item.getProject().catch((error) => {
    window.alert(nuvel.message("app.editor.openingFailed"));
    throw error;
  });
  project.setLocale(locale).setVariable("operatorId", operatorId);
  // A book's pages get their places for pictures from its layouts.
  if (project.getProductType() !== "book") {
    for (const page of project.getComposition().getEmptyPages()) {
      if (page.getElements().length === 0) page.addPictureElement();
    }
  }
  project.resetLastModified();
  return item;
}
