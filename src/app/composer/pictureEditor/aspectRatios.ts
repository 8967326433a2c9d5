/** The ratio that stands for free cropping. */
export const FREE_RATIO = "0";

/** How far a crop box may be from a preset and still count as that. */
const TOLERANCE = 0.01;

const presets = [
  [1, 1],
  [3, 2],
  [2, 3],
  [4, 3],
  [3, 4],
  [16, 9],
  [9, 16],
];

export interface AspectRatioChoice {
  /** Labels by ratio. As in every record, whole numbers come first. */
  readonly labels: Readonly<Record<string, string>>;
  readonly current: string;
}

/** The ratios to choose from, with that of the crop box marked, or added when it is none of them. */
export function listAspectRatios(ratio: number): AspectRatioChoice {
  const labels: Record<string, string> = {
    [FREE_RATIO]: nuvel.message("app.pictureEditor.aspectRatio.custom"),
  };
  for (const [width, height] of presets) labels[width / height] = `${width}:${height}`;

  const original = nuvel.message("app.pictureEditor.aspectRatio.original");
  const match = Object.keys(labels).find((key) => Math.abs(Number(key) - ratio) < TOLERANCE);
  const current = match ?? String(ratio);
  labels[current] = match ? `${labels[match]} (${original})` : original;
  return { labels, current };
}
