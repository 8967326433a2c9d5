import type { SceneAnimation, SceneNode } from "@/duvane/scene/SceneNode";
import type { Time } from "@/duvane/scene/Time";

/** Turns a node round and round. */
export class RotateAnimation implements SceneAnimation {
  constructor(
    /** In radians a second. */
    private speed: number,
  ) {}

  getSpeed(): number {
    return this.speed;
  }

  setSpeed(speed: number): void {
    this.speed = speed;
  }

  update(node: SceneNode, time: Time): void {
    node.rotate((this.speed * time.getDiff()) / 1000);
  }
}
