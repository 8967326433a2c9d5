/**
 * A browser that translates the page puts texts of its own in the place of ours. Both frameworks go on changing those
 * that they have made, which nobody sees any more. So what becomes of them comes as a new text, to be translated in turn.
 */
export function keepTranslatedTexts(): void {
  /** What has come in the place of a text, or of its translation. */
  const successors = new WeakMap<Node, ChildNode>();
  const changes = new MutationObserver((records) => {
    for (const { target } of records) {
      if (target.parentNode) continue;
      let shown = successors.get(target);
      while (shown && !shown.parentNode) shown = successors.get(shown);
      if (!shown) continue;
      // Not the old one itself: the translation of what it said before may still be on its way.
      const text = new Text((target as Text).data);
      shown.replaceWith(text);
      successors.set(target, text);
    }
  });
  const replacements = new MutationObserver((records) => {
    const gone = new Map<Node, Node[]>();
    for (const { target, removedNodes } of records) {
      const texts = [...removedNodes].filter((node) => !node.parentNode && isText(node));
      gone.set(target, [...(gone.get(target) ?? []), ...texts]);
    }
    for (const { target, addedNodes } of records) {
      for (const node of addedNodes) {
        const text = node.parentNode === target && isText(node) && gone.get(target)?.shift();
        if (!text) continue;
        successors.set(text, node);
        // It is an old text itself when the translation ends.
        successors.delete(node);
        changes.observe(text, { characterData: true });
      }
    }
  });
  replacements.observe(document, { childList: true, subtree: true });
}

const isText = (node: Node): node is Text | HTMLFontElement =>
  (node instanceof Text || node instanceof HTMLFontElement) && !!node.textContent?.trim();
