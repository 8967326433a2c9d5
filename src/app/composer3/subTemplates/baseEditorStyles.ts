/** For the `styles` of every newer editor. */
export const baseEditorStyles = `
  :host { flex: auto; display: flex; flex-direction: column; max-width: 100%; min-height: 0; }
  composer { position: absolute; inset: 0; }
  pinch-overlay {
    position: absolute;
    inset: 0;
    display: flex;
    flex-direction: column;
    align-items: center;
    justify-content: center;
    touch-action: none;
    pointer-events: none;
  }
  .desktopToolbarButton { justify-content: space-between; }
  .textEditorFontWrapper { width: 100%; }
  .pageElementWarningPopover { max-width: 300px; }
  .pageElementWarningPopover ul { padding-left: 1.1rem; list-style: disc; }
  .noBulletPoints { margin-left: -1.1rem; list-style: none; }
  .bleedInfoButton {
    z-index: 1;
    display: grid;
    place-items: center;
    width: 32px;
    height: 32px;
    border-radius: 50%;
    background-color: #fff;
    background-size: 100% 100%;
    box-shadow: var(--shadow-1);
  }
  .bleedInfoButton:hover { filter: brightness(0.95); }
  .bleedInfoButton svg-icon { width: 24px; height: 24px; }
  @media (pointer: coarse) {
    .bleedInfoButton { position: relative; }
    .bleedInfoButton::after { content: ""; position: absolute; inset: -6px; }
  }
`;
