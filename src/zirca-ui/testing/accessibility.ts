import axe from "axe-core";

/**
 * What axe-core holds against an element and its content, one line a finding:
 * `expect(await findAccessibilityFaults(host)).toEqual([])`.
 */
export async function findAccessibilityFaults(element: Element = document.body): Promise<string[]> {
  // Colours are judged as they are once everything has faded in.
  const ending = document
    .getAnimations()
    .filter(({ effect }) => Number.isFinite(effect?.getComputedTiming().endTime));
  await Promise.allSettled(ending.map(({ finished }) => finished));
  // A piece of a screen lies in no landmark.
  const { violations } = await axe.run(element, { rules: { region: { enabled: false } } });
  return violations.flatMap(({ id, nodes }) =>
    nodes.map(({ target, failureSummary }) => `${id} at ${target}: ${failureSummary}`),
  );
}
