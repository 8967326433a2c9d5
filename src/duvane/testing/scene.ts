import { ImageCache } from "@/imagecache/ImageCache";
import { type AnyCanvasContext2D, createCanvasContext2D } from "@/zirca/graphics";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import { Scene } from "../scene/Scene";
import type { SceneNode } from "../scene/SceneNode";
import { SizedNode } from "../scene/SizedNode";

/** A filled rectangle, for tests: centred on its origin like every sized node. */
export class Box extends SizedNode {
  constructor(
    readonly color: string,
    width: number,
    height = width,
  ) {
    super(width, height);
    this.setId(color);
  }

  override draw(context: AnyCanvasContext2D, transform: AffineTransform): boolean {
    context.save();
    transform.apply(context);
    context.fillStyle = this.color;
    context.fillRect(
      -this.getWidth() / 2,
      -this.getHeight() / 2,
      this.getWidth(),
      this.getHeight(),
    );
    context.restore();
    return true;
  }
}

export function createScene(...nodes: readonly SceneNode[]): Scene {
  const scene = new Scene(new ImageCache());
  for (const node of nodes) scene.getRootNode().appendChild(node);
  return scene;
}

/** A drawn picture with the scene's origin at its centre. */
export class Picture {
  readonly finished: boolean;

  constructor(
    scene: Scene,
    private readonly size = 40,
    private readonly context = createCanvasContext2D(size, size),
  ) {
    context.clearRect(0, 0, size, size);
    context.save();
    context.translate(size / 2, size / 2);
    scene.update(size, size);
    try {
      this.finished = scene.draw(context);
    } finally {
      context.restore();
    }
  }

  /** The colour at a scene point, as red, green, blue and alpha from 0 to 255. */
  at(x: number, y: number): string {
    return this.context.getImageData(x + this.size / 2, y + this.size / 2, 1, 1).data.join(" ");
  }
}
