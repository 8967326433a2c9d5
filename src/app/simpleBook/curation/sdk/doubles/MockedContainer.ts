import type { Asset } from "@/picture/curationBridge";
import { AbstractContainer } from "../AbstractContainer";

/** Paints each asset in colours of its own, with its id. */
export class MockedContainer extends AbstractContainer {
  async loadImagePathFromAsset({ vrimage }: Asset, size: number): Promise<string> {
    const scale = size / Math.max(vrimage.dimensionX, vrimage.dimensionY);
    const [width, height] = [vrimage.dimensionX, vrimage.dimensionY].map((side) =>
      Math.round(side * scale),
    );
    const canvas = Object.assign(document.createElement("canvas"), { width, height });
    const context = canvas.getContext("2d")!;
    const hue = 31 * Number(vrimage.id);
    const gradient = context.createLinearGradient(0, 0, width, height);
    gradient.addColorStop(0, `hsl(${(hue + 90) % 360}, 100%, 50%)`);
    gradient.addColorStop(1, `hsl(${hue % 360}, 100%, 50%)`);
    context.fillStyle = gradient;
    context.fillRect(0, 0, width, height);
    context.stroke(new Path2D(`M0 0L${width} ${height}M${width} 0L0 ${height}`));
    context.fillStyle = "#000";
    context.font = `${height / 5}px serif`;
    context.textAlign = "center";
    context.textBaseline = "middle";
    context.fillText(vrimage.id, width / 2, height / 2);
    return canvas.toDataURL("image/png");
  }
}
