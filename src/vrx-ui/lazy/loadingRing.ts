import { keyframes } from "@emotion/css";
import { createStyleClass } from "../branding/styleClass";

const SIZE = 40;

/** Puts a spinning ring over the middle of an element until the returned function is called. */
export function showLoadingRing(holder: HTMLElement): () => void {
  const ringClass = createStyleClass({
    "": {
      position: "absolute",
      top: `calc(50% - ${SIZE / 2}px)`,
      left: `calc(50% - ${SIZE / 2}px)`,
      zIndex: 9999,
      boxSizing: "initial",
      width: SIZE,
      height: SIZE,
      border: "2px solid #EEE",
      borderRightColor: "#000",
      borderRadius: "50%",
      pointerEvents: "none",
      animation: `${keyframes({ to: { transform: "rotate(360deg)" } })} 1.5s ease-in-out infinite`,
    },
  });
  // Isolated, so that the ring doesn't show through a menu above the list.
  const holderClass = createStyleClass({ "": { position: "relative", isolation: "isolate" } });
  const ring = document.createElement("div");
  ring.className = `uiLoadingRing ${ringClass}`;
  holder.append(ring);
  holder.classList.add(holderClass);
  return () => {
    ring.remove();
    if (!holder.querySelector(`:scope > .${ringClass}`)) holder.classList.remove(holderClass);
  };
}
