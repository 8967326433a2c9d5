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

/** Gives the picture its own proportions. */
const uniformFrame = (id: string, padding: ReturnType<typeof sides>, mask?: string) => {
  const overlay = `${id}.svg`;
  const [width = 0, height = 0] = framePictures[mask ?? overlay] ?? [];
  return {
    id,
    type: "UniformFrame",
    locales: [],
    allowAutoRotation: false,
    allowDistortion: false,
    distortionLimit: 0,
    uniformFrameResources: [
      {
        originalSize: { width, height },
        padding,
        ...(framePictures[overlay] && { overlay: svgFile(overlay) }),
        ...(mask && { mask: svgFile(mask) }),
      },
    ],
  };
};

const uniformFrames = [
  uniformFrame("instantane", sides(36, 144)),
  uniformFrame("rond", sides(0), "rond-masque.svg"),
  uniformFrame("coeur", sides(0), "coeur-masque.svg"),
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
