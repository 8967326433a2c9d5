/** The container's window for foreign pages, as a frame above the application. */
export class Popup {
  private end: ((url: string | null) => void) | null = null;

  /** CSS pixels. Resolves with the URL that has matched the pattern, or with null when it was closed. */
  open(url: string, pattern: string, width: number, height: number): Promise<string | null> {
    this.close();
    const dialog = document.createElement("dialog");
    dialog.ariaLabel = "Fenêtre externe";
    dialog.style.cssText = `width: ${width}px; height: ${height}px; display: grid; grid-template-rows: auto 1fr; margin: auto; padding: 0; border: 0; border-radius: 10px`;
    const button = dialog.appendChild(document.createElement("button"));
    button.textContent = "Fermer la fenêtre";
    button.style.cssText = "padding: 10px 16px; border: 0; background: #e8e8e8; text-align: right";
    const frame = dialog.appendChild(document.createElement("iframe"));
    frame.title = "Page externe";
    frame.style.cssText = "width: 100%; height: 100%; border: 0";
    frame.src = url;

    button.onclick = () => this.close();
    dialog.onclose = () => this.close();
    frame.onload = () => {
      // Unlike a container, a page can't see where a frame of another origin goes.
      const address = frame.contentDocument?.URL;
      if (pattern && address && new RegExp(pattern).test(address)) this.end?.(address);
    };
    document.body.appendChild(dialog).showModal();
    return new Promise((resolve) => {
      this.end = (address) => {
        this.end = null;
        dialog.remove();
        resolve(address);
      };
    });
  }

  close(): void {
    this.end?.(null);
  }
}
