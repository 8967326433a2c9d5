import type { View3D } from "./View3D";
import { ViewModel, type ViewModelUsage } from "./ViewModel";

/** A set of 3D views. */
export class ViewModel3D extends ViewModel<View3D> {
  supports(usage: ViewModelUsage): boolean {
    return usage === "preview3D";
  }
}
