import { afterEach, describe, expect, it } from "vitest";
import { type Layer, type LayerAnswer, layers } from "./layers";

let asked: string[] = [];
afterEach(() => {
  asked = [];
  for (const layer of layers.getLayers()) layers.remove(layer);
});

function open(name: string, answer: LayerAnswer): Layer {
  const layer: Layer = {
    end(by) {
      asked.push(`${name} ${by}`);
      if (answer === "ended") layers.remove(layer);
      return answer;
    },
  };
  layers.add(layer);
  return layer;
}

describe("a press of Back", () => {
  it.each<[string, readonly LayerAnswer[], boolean, readonly string[]]>([
    ["ends the topmost layer alone", ["ended", "ended"], true, ["1 back"]],
    ["gets no further than one that stays", ["ended", "stays"], true, ["1 back"]],
    ["goes past a hint", ["ended", "passes"], true, ["1 back", "0 back"]],
    ["is for the screen where no layer has a use for it", ["passes"], false, ["0 back"]],
  ])("%s", (_, answers, isTaken, expected) => {
    for (const [index, answer] of answers.entries()) open(String(index), answer);
    expect([layers.end("back"), asked]).toEqual([isTaken, expected]);
  });
});

it("leaves Escape to the owner of a panel also when a hint lies above that", () => {
  Object.assign(open("panel", "ended"), { sparesFields: true });
  open("hint", "passes");
  window.dispatchEvent(new KeyboardEvent("keydown", { key: "Escape" }));
  expect(asked).toEqual(["hint escape"]);
});

it("ends all layers from the top when their screen is left, but none twice", () => {
  open("dialog", "stays");
  const panel = open("panel", "ended");
  const menu: Layer = {
    end() {
      // It closes what it has opened from.
      panel.end("leave");
      layers.remove(menu);
      return "ended";
    },
  };
  layers.add(menu);
  layers.leave("leave");
  expect(asked).toEqual(["panel leave", "dialog leave"]);
  expect(layers.getLayers()).toHaveLength(1);
});
