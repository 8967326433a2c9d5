import {
  ScenePointerDownEvent,
  type ScenePointerEvent,
  type SceneTransformEndEvent,
  type SceneTransformEvent,
  type SceneTransformStartEvent,
  SceneWheelEvent,
} from "@/duvane/scene/events";
import { Cropping } from "@/picture/Cropping";
import { Point } from "@/zirca/math/Point";
import type { PictureAreaNode } from "../rendering/picture/PictureAreaNode";
import type { Editor } from "./Editor";
import { Press } from "./Gestures";

/** As a fraction of the picture: a turn of the wheel that changes less has met a limit. */
const SMALLEST_WHEEL_CHANGE = 0.001;

/** Lets the picture follow a drag, a pinch or the wheel within its frame. */
export function startCropGesture(
  editor: Editor,
  start: SceneTransformStartEvent,
  node: PictureAreaNode,
): void {
  const element = node.getPageElement();
  const picture = element.getEditablePicture();
  if (picture === null) return;
  // The other finger is beside the picture: the two are for something else.
  const isShared = (event: ScenePointerEvent) => start.isPan() && event.getPointerCount() > 1;
  if (isShared(start)) return;
  const config = editor.getConfig();
  const cause = start.getStartEvent();
  const isWheel = cause instanceof SceneWheelEvent;
  start.setTransformType(config.croppingTransformType);
  // Keeps the view from panning and zooming. A release, which begins a gesture for the finger that
  // stays, must reach all who follow its pointer.
  if (isWheel || cause instanceof ScenePointerDownEvent) start.stopImmediatePropagation();

  const first = element.getEffectiveCroppingInPixels();
  const size = element.getPictureSize();
  const pixelSize = Math.max(
    node.getWidth() / first.getWidth(),
    node.getHeight() / first.getHeight(),
  );
  const getHistory = () => (config.autoCommitTransforms ? element.getTransactionManager() : null);
  let end: (() => void) | undefined;

  const follow = (step: SceneTransformEvent) => {
    if (!editor.isElementSelected(element) || element.getEditablePicture() !== picture) return;
    const motion = step.getTransformation(node);
    const zoom = motion.getScaleX();
    // Two fingers on one spot give no measure.
    if (!(zoom > 0 && Number.isFinite(zoom))) return;
    end ??= editor.gestures.begin(() => {
      start.onTransform.clear();
      getHistory()?.commit();
    });

    // The window moves against the picture, and always from where it was at first.
    const center = Point.ORIGIN.inverseTransform(motion)
      .scale(1 / pixelSize)
      .rotate(first.getRotation())
      .add(first.getPosition());
    const before = element.getEffectiveCropping();
    element.setCropping(
      Cropping.fromPixels(
        size.getWidth(),
        size.getHeight(),
        center.x,
        center.y,
        first.getWidth() / zoom,
        first.getHeight() / zoom,
        first.getRotation() - motion.getRotation(),
      ),
    );
    if (isWheel && hasSameSize(before, element.getEffectiveCropping())) getHistory()?.rollback();
  };

  const press =
    cause instanceof ScenePointerDownEvent && start.isPan() ? new Press(cause, follow) : null;
  const release = (last: SceneTransformEndEvent) => {
    press?.end(last);
    end?.();
  };
  start.onTransform.connect((step) => {
    if (isShared(step)) {
      start.onTransform.clear();
      start.onTransformEnd.disconnect(release);
      end?.();
    } else if (press) press.move(step);
    else follow(step);
  });
  start.onTransformEnd.connect(release);
}

function hasSameSize(a: Cropping, b: Cropping): boolean {
  const change = Math.max(
    Math.abs(a.getWidth() - b.getWidth()),
    Math.abs(a.getHeight() - b.getHeight()),
  );
  return change < SMALLEST_WHEEL_CHANGE;
}
