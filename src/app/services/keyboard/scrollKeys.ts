const scrollKeys: readonly string[] = [
  "ArrowDown",
  "ArrowUp",
  "PageDown",
  "PageUp",
  "Home",
  "End",
  " ",
];

/** The window itself never scrolls, so keys that would scroll it go to the content of the screen. */
window.addEventListener("keydown", ({ key }) => {
  if (document.activeElement !== document.body || !scrollKeys.includes(key)) return;
  const content = document.querySelector<HTMLElement>(".page-content");
  if (!content) return;
  content.tabIndex = -1;
  content.focus({ preventScroll: true });
});
