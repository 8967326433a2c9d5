import {
  CERTAIN_CHAPTER_GAP,
  CHAPTER_GAP_FACTOR,
  MAX_CHAPTER_LENGTH,
  MIN_CHAPTER_GAP,
} from "../constants";

/** The indexes at which runs of close time stamps start. The order of the stamps is the customer's and stays. */
export function cluster(times: readonly number[]): number[] {
  const gaps = times.map((time, i) => Math.abs(time - times[Math.max(0, i - 1)]));
  const usual = gaps.slice(1).sort((a, b) => a - b)[Math.floor((gaps.length - 1) / 2)] ?? 0;
  const threshold = nuvel.math.clamp(
    usual * CHAPTER_GAP_FACTOR,
    MIN_CHAPTER_GAP,
    CERTAIN_CHAPTER_GAP,
  );
  const starts = [...gaps.keys()].filter((i) => i === 0 || gaps[i] >= threshold);

  // At the longest pause in the middle third.
  const split = (from: number, to: number): number[] => {
    if (to - from <= MAX_CHAPTER_LENGTH) return [from];
    const third = Math.floor((to - from) / 3);
    let cut = Math.floor((from + to) / 2);
    for (let i = from + third; i <= to - third; i++) if (gaps[i] > gaps[cut]) cut = i;
    return [...split(from, cut), ...split(cut, to)];
  };
  return starts.flatMap((start, i) => split(start, starts[i + 1] ?? times.length));
}
