import type { CanvasElement } from "@/zirca-ui/CanvasElement";
import type { PointerEvent } from "@/zirca-ui/PointerEvent";
import type { Engine3D } from "../../preview3D/scene3DHelpers";

const PREFIX = "emulated-pointer";

/** Feeds the 3D engine, which reads only pointer events, on web views that have none. */
export function emulatePointerEvents(canvas: CanvasElement, { Tools }: Engine3D): void {
  Tools.GetPointerPrefix = () => PREFIX;
  canvas.onPointerDown.connect((down) => {
    const touch = down.getOriginalTouch();
    const forward = (type: string, event: PointerEvent) => {
      const native = event.getOriginalEvent() as MouseEvent;
      const { screenX, screenY, clientX, clientY } = event.getOriginalTouch() ?? native;
      const { button, buttons } = native;
      const emulated = new MouseEvent(PREFIX + type, {
        bubbles: true,
        cancelable: true,
        screenX,
        screenY,
        clientX,
        clientY,
        button,
        buttons,
      });
      if (touch) Object.assign(emulated, { pointerId: touch.identifier, pointerType: "touch" });
      // The engine takes any other number for a button that changes during the move.
      if (type === "move") Object.defineProperty(emulated, "button", { value: -1 });
      canvas.valueOf().dispatchEvent(emulated);
      event.stopPropagation();
      event.preventDefault();
    };
    forward("down", down);
    down.onPointerMove.connect((move) => forward("move", move));
    down.onPointerEnd.connect((end) => forward("up", end));
  });
}
