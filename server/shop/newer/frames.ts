import { framePictures } from "../drawings/frames";
import { svgFile } from "./svgFile";

const sides = (value: number, bottom = value) => ({
  top: value,
  right: value,
  bottom,
  left: value,
});

/** Corners keep their shape, edges stretch: fits pictures of every shape. Lengths are pixels of the drawing. */
const slicedFrame = (id: string, padding: number, slice: number, mask?: string) => ({
  id,
  type: "SlicedFrame",
  locales: [],
  originalSize: { width: 400, height: 400 },
  padding: sides(padding),
  slice: sides(slice),
  ...(mask ? { mask: svgFile(mask) } : { overlay: svgFile(`${id}.svg`) }),
});

const resource = (name: string, padding = sides(0)) => {
  const overlay = `${name}.svg`;
  const mask = `${name}-masque.svg`;
  const [width = 0, height = 0] = framePictures[mask] ?? framePictures[overlay] ?? [];
  return {
    originalSize: { width, height },
    padding,
    ...(framePictures[overlay] && { overlay: svgFile(overlay) }),
    ...(framePictures[mask] && { mask: svgFile(mask) }),
  };
};

/** Gives the picture its own proportions: those of the resource that is nearest to the picture's. */
const uniformFrame = (id: string, ...uniformFrameResources: ReturnType<typeof resource>[]) => ({
  id,
  type: "UniformFrame",
  locales: [],
  allowAutoRotation: false,
  allowDistortion: false,
  distortionLimit: 0,
  uniformFrameResources,
});

const uniformFrames = [
  uniformFrame("instantane", resource("instantane", sides(36, 144))),
  uniformFrame("rond", resource("rond")),
  uniformFrame("coeur", resource("coeur")),
  uniformFrame("ovale", resource("ovale-paysage"), resource("ovale-portrait")),
];

export const frames = [
  slicedFrame("passe-partout", 56, 70),
  slicedFrame("bois", 44, 60),
  slicedFrame("filet", 0, 30),
  slicedFrame("coins", 0, 90),
  slicedFrame("arrondi", 0, 80, "arrondi-masque.svg"),
  ...uniformFrames,
];

/** Width by height that the frame gives its picture; undefined when it fits every shape. */
export function aspectRatioOf(frameId: string): number | undefined {
  const frame = uniformFrames.find(({ id }) => id === frameId);
  const size = frame?.uniformFrameResources[0]?.originalSize;
  return size && size.width / size.height;
}
