/** Shared by the round buttons that add pictures and other elements. */
export const addButtonStyles = `
  :host, .addElementsButton { display: flex; align-items: center; justify-content: center; min-width: 0; }
  .label {
    margin-left: -12px;
    padding: var(--s1) var(--s3) var(--s1) 20px;
    overflow: hidden;
    border-radius: 0 999px 999px 0;
    background: #fff;
    box-shadow: var(--shadow-1);
    font-size: var(--t14);
    font-weight: 700;
    text-overflow: ellipsis;
    white-space: nowrap;
    cursor: pointer;
  }
  .label.disabled { opacity: 0.7; cursor: default; }
  .add-more-pictures-popover { max-width: 300px; }
  .tutorialText { max-width: 150px; }
`;
