import fc from "fast-check";
import { beforeAll, describe, expect, inject, it } from "vitest";
import "@/locales/fr";
import { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { useTestFont } from "@/composer/testing/designs";
import { useShop } from "../testing/application";
import "../utils/promiseDone";
import { DesignWork } from "./testing/DesignWork";

useShop();

const die = fc.noBias(fc.nat(99));
const history = fc.array(fc.tuple(die, die, die), { minLength: 3, maxLength: 14, size: "max" });

// Not an async function itself: Vitest reads a hook's parameters.
beforeAll(() => prepare());

async function prepare(): Promise<void> {
  Object.assign(nuvel, { messages: nuvel.localizedMessages["fr"] });
  await Promise.all([
    useTestFont(),
    qem.loadLateScript(),
    // They load when they are first asked for, on a busy machine after seconds.
    import("../cart/createNewerItem"),
    import("../project/dialogs/registrations"),
    import("../project/firstPreview"),
    import("../user/dialogs"),
  ]);
  nuvel.fontRegistry.registerWebFont("Roboto");
  nuvel.fontRegistry.setDefaultFontName("Roboto");
  await new CompositionCartItem(0, await qem.portfolio.portfolio.loadProduct(1005)).getProject();
}

async function playAll(play: (work: DesignWork) => Promise<void>): Promise<void> {
  const work = new DesignWork();
  try {
    await work.designer.load();
    await play(work);
  } finally {
    work.designer.end();
  }
  expect(work.faults, work.log.join("\n")).toEqual([]);
}

const [MUG, COLLAGE, PLACEMAT] = [0, 40, 80];
const [SHOP, HELP, CART] = [0, 40, 80];

describe.each([
  ["newer", MUG],
  ["older", COLLAGE],
])("in the %s editors", (_, product) => {
  it.each([
    [
      "stays in the cart as it was added there, whatever is saved since",
      `design ${product}, change, addToCart, editFromCart, change, save, visit ${HELP}, editFromCart`,
    ],
    [
      "stays there, and its customer is told, also when it is opened from the list of projects",
      `design ${product}, change, save, addToCart, openProject, change, save`,
    ],
    [
      "joins the first one in the cart under another name",
      `design ${product}, change, save, addToCart, editFromCart, change, saveAs, addToCart`,
    ],
    [
      "joins it also when it was saved twice in the same editor",
      `design ${product}, change, addToCart, editFromCart, change, save, saveAs, addToCart`,
    ],
    [
      "is the same project when that is opened twice",
      `begin ${product}, change, save, openAgain, change, save, openAgain, change, back, back, back`,
    ],
    [
      "comes back also from another editor of the same project",
      `design ${product}, change, save, openProject, jump 24`,
    ],
    [
      "stays open, with what isn't saved yet, between two entries of its project",
      `design ${product}, change, save, openProject, back, back, change, jump 72, save`,
    ],
    [
      "stays open, with what isn't saved yet, between two entries of its product",
      `design ${product}, design ${product}, back, back, change, jump 72`,
    ],
    [
      "is passed by in the history once it couldn't be read",
      `design ${product}, change, save, openProject, loseAnswer, begin, back, back, forward`,
    ],
    [
      "comes back as it was saved, out of the cart",
      `design ${product}, change, addToCart, editFromCart, change, save, visit ${HELP}, back`,
    ],
    [
      "comes back after a reload, out of the cart",
      `design ${product}, change, save, addToCart, editFromCart, change, save, reload`,
    ],
    [
      "isn't replaced by an older one from another window",
      `design ${product}, change, save, changeElsewhere, save`,
    ],
    [
      "doesn't go into the next account after its deletion",
      `changePerson, wizard, change, save, delete, loginElsewhere, change, save`,
    ],
    [
      "isn't left without a question after a save that has failed",
      `design ${product}, change, save, change, loseAnswer, save, visit ${HELP}`,
    ],
    ["is asked about once a slow change has reached it", `design ${product}, changeAndLeave`],
    ["isn't shown to the next customer", `wizard, change, visit ${SHOP}, changePerson, back`],
    [
      "doesn't go unasked into the next account that finds it in the cart",
      `design ${product}, change, save, addToCart, delete, changePerson, editFromCart, save`,
    ],
    [
      "isn't taken for the one that was thrown away",
      `design ${product}, change, addToCart, editFromCart, visit ${CART}, wizard, change, visit ${CART}, jump 24`,
    ],
    [
      "isn't taken for the one from which the customer jumps",
      `design ${product}, change, addToCart, wizard, change, addToCart, jump 24`,
    ],
    [
      "isn't taken for the one that lay in the cart before a reload",
      `design ${product}, change, addToCart, editFromCart, visit ${CART}, reload, design ${product}, change, addToCart, jump 12`,
    ],
    [
      "isn't left unasked for another entry of the same one",
      `design ${product}, change, addToCart, editFromCart, editFromCart, change, jump 0`,
    ],
    [
      "stays the same when another editor opens from the cart",
      `design ${PLACEMAT}, change, addToCart, design ${product}, change, addToCart, editFromCart 0, editFromCart 99, back, forward`,
    ],
  ])("a design %s", async (_, steps) => {
    await playAll((work) => work.playSteps(steps));
  });

  it("asks once whether it may be left, also after a save", async () => {
    await playAll(async (work) => {
      await work.playSteps(`design ${product}, change, save, change`);
      await work.do("back", 0, 99);
      expect(work.designer.questions).toEqual(["leave"]);
    });
  });

  it("keeps its copies in the cart when it comes back as it was saved", async () => {
    await playAll(async (work) => {
      await work.playSteps(`design ${product}, change, addToCart`);
      work.designer.cart.getItems()[0].setQuantity(3);
      await work.playSteps(`editFromCart, change, save, visit ${HELP}, back, addToCart`);
      expect(work.designer.cart.getItems().map((item) => item.getQuantity())).toEqual([3]);
    });
  });
});

it.each([
  ["takes their place in the cart", "prints, booklet, addToCart"],
  ["leaves them there when it is another one", `prints, booklet, design ${COLLAGE}, addToCart`],
  [
    "isn't shown to the next customer",
    `prints, booklet, visit ${SHOP}, order, changePerson, jump 12`,
  ],
])("a booklet in place of prints %s", async (_, steps) => {
  await playAll((work) => work.playSteps(steps));
});

it("what a customer designs is shown, saved and ordered as they have seen it last", async () => {
  const play = fc.asyncProperty(history, (steps) =>
    playAll(async (work) => {
      for (const dice of steps) await work.play(dice);
    }),
  );
  await fc.assert(play, inject("histories"));
});
