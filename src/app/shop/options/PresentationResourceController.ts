/*
 * Puts the platform's picture widget on the element that carries the attribute, once the late
 * script is there. A single watch on the type then passes the bindings to the widget. If the
 * script can't be loaded, a warning is logged and no widget is made.
 */
import { GlobalModule } from "../../utils/bridge/GlobalModule";
import { inject } from "../../utils/bridge/marks";
import "./platformWidgets.css";

/** Fills its element, which needs a size of its own, with the picture of a type of product or with a given one. */
@inject("$element", "$scope")
export class PresentationResourceController {
  /** The type. The other two count when it changes. */
  presentationResource?: string | null;
  presentationImage?: qem.presentation.PresentationResource | null;
  varImageType?: qem.presentation.PresentationVarImageType | null;

  private widget?: qem.ui.PresentationResource;
  private isDestroyed = false;

  constructor(
    private readonly element: JQuery,
    private readonly scope: angular.IScope,
  ) {}

  async $onInit(): Promise<void> {
    try {
      await qem.loadLateScript();
    } catch (error) {
      console.warn("A product's picture is left out:", error);
      return;
    }
    if (this.isDestroyed) return;
    const widget = new qem.ui.PresentationResource(this.element[0]);
    this.widget = widget;
    // The listener also runs once at the start, even for an undefined type, which is how a given
    // picture without a type gets shown. A type wins over a picture.
    this.scope.$watch(
      () => this.presentationResource,
      (type) => {
        if (this.varImageType) widget.setPresentationVarImageType(this.varImageType);
        if (type) widget.setPresentationType(type);
        else if (this.presentationImage) widget.setPresentationResource(this.presentationImage);
      },
    );
    // The wait ends outside a digest, and the new watch needs one for its first run.
    this.scope.$applyAsync();
  }

  $onDestroy(): void {
    this.isDestroyed = true;
    if (!this.widget?.isDestroyed()) this.widget?.destroy();
  }
}

// Each element gets a child scope, so that several under one parent don't overwrite each other's
// `presentationResourceController`.
GlobalModule.directive("presentationResource", () => ({
  restrict: "A",
  scope: true,
  controller: PresentationResourceController,
  controllerAs: "presentationResourceController",
  bindToController: { presentationResource: "<", presentationImage: "<?", varImageType: "<?" },
}));
