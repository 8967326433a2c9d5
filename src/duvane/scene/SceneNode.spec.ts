/*
 * Checks nodes from the links between them up to the pixels they produce. The first tests move,
 * replace and remove children, and follow nodes into a scene and out of it. Later ones build small
 * scenes of coloured boxes around the origin, let Picture update and draw them, and compare single
 * pixels. Hit tests just update the scene, since they need the places of the nodes but no picture.
 */
import { beforeEach, describe, expect, it, vi } from "vitest";
import { createCanvasContext2D } from "@/zirca/graphics";
import { MutableVector2 } from "@/zirca/math/MutableVector2";
import { Signal } from "@/zirca/Signal";
import { Box, createScene, Picture } from "../testing/scene";
import { Layer } from "./Layer";
import { SceneNode } from "./SceneNode";

const RED = "255 0 0 255";
const BLUE = "0 0 255 255";
const EMPTY = "0 0 0 0";

function named(id: string, ...children: SceneNode[]): SceneNode {
  const node = new SceneNode();
  // The id is also the node's text, so lists of nodes compare as short strings like abc.
  node.setId(id);
  for (const child of children) node.appendChild(child);
  return node;
}

describe("the children", () => {
  // Still undefined when the table of cases below is built. Its actions are functions so that they
  // read these after beforeEach has set them.
  let [parent, a, b, c]: SceneNode[] = [];

  /** Read from both ends. */
  const order = () => {
    const forth = parent.getChildren().join("");
    let back = "";
    // Walks the chain of previous siblings, so that a link broken in one direction makes the two
    // readings differ.
    for (let node = parent.getLastChild(); node; node = node.getPreviousSibling()) {
      back = `${node}${back}`;
    }
    expect(back).toBe(forth);
    return forth;
  };

  beforeEach(() => {
    [a, b, c] = ["a", "b", "c"].map((id) => named(id));
    parent = named("parent", a, b, c);
  });

  // A node has one place, so putting it elsewhere takes it from where it was: in abc, replacing a
  // by b gives bc, and replacing c by a gives ba. Putting a node where it already is leaves the
  // order alone, and a visit goes on when the visited child removes itself.
  it.each<[string, () => void, string]>([
    ["appended again", () => parent.appendChild(a), "bca"],
    ["appended where it is", () => parent.appendChild(c), "abc"],
    ["inserted", () => parent.insertBefore(c, a), "cab"],
    ["inserted before itself", () => parent.insertBefore(b, b), "abc"],
    ["replaced", () => a.replace(named("x")), "xbc"],
    ["replaced at the end", () => parent.replaceChild(c, named("x")), "abx"],
    ["replaced by itself", () => parent.replaceChild(a, a), "abc"],
    ["replaced by the next one", () => parent.replaceChild(a, b), "bc"],
    ["replaced by the one before", () => parent.replaceChild(c, a), "ba"],
    ["removed", () => b.remove(), "ac"],
    ["removed while they are visited", () => parent.forEachChild((child) => child.remove()), ""],
    ["taken to another parent", () => named("other").appendChild(b), "ac"],
    ["removed together", () => parent.clear(), ""],
  ])("%s", (_, act, expected) => {
    act();
    expect(order()).toBe(expected);
  });

  it("can't be put where no tree would come of it", () => {
    const grandParent = named("top", parent);
    const stranger = new SceneNode();
    // Runs the action twice, once for the error's name and once for its message. That works
    // because a refused call changes nothing, as the end of the test confirms.
    const message = (act: () => void) => {
      expect(act).toThrow(expect.objectContaining({ name: "IllegalArgumentError" }));
      return expect(act);
    };
    message(() => a.appendChild(a)).toThrow("node can not be appended to itself");
    message(() => a.removeChild(b)).toThrow("node must be a child node");
    message(() => a.insertBefore(a, b)).toThrow("node can not be inserted into itself");
    message(() => a.insertBefore(stranger, b)).toThrow("refNode must be a child node");
    // b is no child of a either, so this also fixes which check comes first.
    message(() => a.replaceChild(b, a)).toThrow("newNode must not be the parent node");
    message(() => a.replaceChild(b, stranger)).toThrow("oldNode must be a child node");
    message(() => parent.appendChild(grandParent)).toThrow("node can not be put below itself");
    message(() => parent.replaceChild(a, grandParent)).toThrow("node can not be put below itself");
    expect(order()).toBe("abc");
    expect(parent.getParent()).toBe(grandParent);
  });

  it("are found by type, direct ones and all", () => {
    const [first, inner, last] = [new Box("1", 1), new Box("2", 1), new Box("3", 1)];
    parent.insertBefore(first, a);
    a.appendChild(inner);
    parent.appendChild(last);
    expect(parent.getChildrenByType(Box)).toEqual([first, last]);
    expect(parent.getFirstChildByType(Box)).toBe(first);
    expect(parent.getLastChildByType(Box)).toBe(last);
    expect(parent.getNodesByType(Box)).toEqual([first, inner, last]);
  });
});

it("listens to its models only while it is in a scene", () => {
  const log: string[] = [];
  class Follower extends SceneNode {
    override activate(): void {
      super.activate();
      log.push(`+${this}`);
    }
    override deactivate(): void {
      log.push(`-${this}`);
      super.deactivate();
    }
  }
  const [outer, inner] = ["outer", "inner"].map((id) => {
    const node = new Follower();
    node.setId(id);
    return node;
  });
  const shadow = { onChange: new Signal(), apply: () => {} };
  inner.setShadow(shadow);
  outer.appendChild(inner);
  expect(shadow.onChange.isEmpty()).toBe(true);

  const scene = createScene(outer);
  expect(shadow.onChange.isEmpty()).toBe(false);
  scene.getRootNode().clear();
  // Parents come first both ways. Follower logs after super.activate(), so this order also shows
  // that the call doesn't reach the children by itself.
  expect(log).toEqual(["+outer", "+inner", "-outer", "-inner"]);
  expect(shadow.onChange.isEmpty()).toBe(true);
  expect(inner.getScene()).toBeNull();
});

describe("a new frame", () => {
  // Shared by the cases below, which run in order: the first leaves the opacity at 1, so that 1.5,
  // limited to 1, is no change in the second.
  const [hidden, child] = [new Box("red", 10), new Box("blue", 10)];
  hidden.setLayers(Layer.HUD);
  // Layers aren't passed down: child stays on a visible layer when its parent's is hidden.
  hidden.appendChild(child);
  const shadow = { onChange: new Signal<unknown>(), apply: () => {} };
  child.setShadow(shadow);
  const scene = createScene(hidden);
  scene.hideLayers(Layer.HUD);
  const requested = vi.fn();
  scene.onInvalidate.connect(requested);

  it.each<[string, () => void, number]>([
    ["once for many changes", () => [0.5, 0.2, 1].map((value) => child.setOpacity(value)), 1],
    ["not for a value out of range that means the same", () => child.setOpacity(1.5), 0],
    ["for a shadow's change", () => shadow.onChange.emit(null), 1],
    ["for what lies below a node on a hidden layer", () => child.hide(), 1],
    ["for what appears again", () => child.show(), 1],
    ["for a node that comes to a visible layer", () => hidden.setLayers(Layer.GUIDE), 1],
  ])("is asked for %s", (_, act, times) => {
    // A scene asks once until it is drawn, so without this an earlier request would swallow the
    // next one.
    new Picture(scene);
    requested.mockClear();
    act();
    expect(requested).toHaveBeenCalledTimes(times);
  });
});

describe("drawing", () => {
  it("puts later children and higher layers on top", () => {
    const [red, blue, green] = [new Box("red", 10), new Box("blue", 6), new Box("lime", 2)];
    const scene = createScene(red, blue);
    red.appendChild(green);
    expect(new Picture(scene).at(0, 0)).toBe(BLUE);
    green.setLayers(Layer.HUD);
    const picture = new Picture(scene);
    // On its higher layer green is drawn in a later pass, above blue. The boxes reach 1, 3 and 5
    // from the centre, so the samples meet green, blue, red and then nothing.
    expect([0, 2, 4, 6].map((x) => picture.at(x, 0))).toEqual(["0 255 0 255", BLUE, RED, EMPTY]);
  });

  it("fades what is below a node with it, or replaces its opacity", () => {
    const parent = new SceneNode();
    const child = new Box("red", 10);
    parent.appendChild(child);
    parent.setOpacity(0.6);
    child.setOpacity(0.5);
    const scene = createScene(parent);
    // 0.6 * 0.5 * 255 = 76.5, rounded to 77. Unmerged, the child's 0.5 counts alone and gives 128.
    expect(new Picture(scene).at(0, 0)).toBe("255 0 0 77");
    child.setMergedOpacity(false);
    expect(new Picture(scene).at(0, 0)).toBe("255 0 0 128");
    child.setLayers(Layer.HUD);
    // Neither a layer nor an opacity of its own keeps a child visible below a hidden parent.
    parent.hide();
    expect(new Picture(scene).at(0, 0)).toBe(EMPTY);
  });

  it("fades overlapping children of a group as one picture", () => {
    const group = named("group", new Box("red", 10), new Box("red", 6));
    const mask = new Box("red", 2);
    mask.setCompositeOperation("destination-out");
    group.appendChild(mask);
    group.setOpacity(0.5);
    const scene = createScene(new Box("blue", 4), group);
    const picture = new Picture(scene);
    expect(picture.at(4, 0)).toBe("255 0 0 128");
    // The mask erases within the group's own picture, so the blue box behind stays whole.
    expect(picture.at(0, 0)).toBe(BLUE);
  });

  it.each([
    ["through a group", [new Box("rgb(0 0 255)", 10), new Box("red", 10)], "255 0 0 255"],
    ["directly", [new Box("rgb(0 0 255)", 10)], "0 0 0 255"],
  ])("blends a node with what is below it, %s", (_, children, expected) => {
    // In the group red covers blue first, and red times red stays red. Blended one by one, blue
    // times red would give black, and red times black would keep it. The single blue box does give
    // that black.
    const node = named("blended", ...children);
    node.setCompositeOperation("multiply");
    const scene = createScene(new Box("red", 20), node);
    expect(new Picture(scene).at(0, 0)).toBe(expected);
    expect(new Picture(scene).at(9, 0)).toBe(RED);
  });

  it("lines nested groups up, whatever the image scale", () => {
    const masked = named("masked", new Box("blue", 10), new Box("red", 10));
    masked.setCompositeOperation("source-atop");
    const outer = named("outer", new Box("lime", 4), masked);
    outer.translate(5, 0);
    const scene = createScene(named("page", outer));
    for (const scale of [1, 2]) {
      scene.setImageScale(scale);
      const picture = new Picture(scene);
      // source-atop keeps masked just where lime already is, from 3 to 7 after the move by 5. A
      // group's canvas put in the wrong place would shift these edges.
      expect([1, 4, 8].map((x) => picture.at(x, 0))).toEqual([EMPTY, RED, EMPTY]);
    }
    expect(outer.getImageScale()).toBe(2);
    // The scene's factor of 2 is on the outer group alone, so that it doesn't count twice for the
    // nested one.
    expect(masked.getImageScale()).toBe(1);
  });

  it("goes on until animations and resources are done", () => {
    const node = new SceneNode();
    const scene = createScene(node);
    const animation = { update: vi.fn() };
    node.addAnimation(animation);
    expect(new Picture(scene).finished).toBe(false);
    node.removeAnimation(animation);
    expect(new Picture(scene).finished).toBe(true);
    node.draw = () => false;
    expect(new Picture(scene).finished).toBe(false);
    // draw may also return a function, whose result then counts.
    node.draw = () => () => false;
    expect(new Picture(scene).finished).toBe(false);
    expect(animation.update).toHaveBeenCalledTimes(1);
  });

  it("leaves no trace of a node that fails", () => {
    const [parent, failing] = [new Box("blue", 4), new SceneNode()];
    parent.setOpacity(0.5);
    parent.appendChild(failing);
    const scene = createScene(parent, new Box("red", 2));
    const context = createCanvasContext2D(40, 40);
    failing.draw = () => {
      throw new Error("broken");
    };
    expect(() => new Picture(scene, 40, context)).toThrow("broken");
    failing.draw = () => true;
    // An alpha of 0.5 left on the shared context would mix this red with what is below.
    expect(new Picture(scene, 40, context).at(0, 0)).toBe(RED);
  });

  it("keeps a billboard's size on the screen", () => {
    const billboard = new Box("red", 4);
    billboard.setBillboard(true);
    billboard.scale(2);
    const parent = named("parent", billboard);
    parent.scale(3, -5);
    vi.spyOn(window, "devicePixelRatio", "get").mockReturnValue(2);
    // Takes up the pixel ratio of 2, so it has to run before the mocks are restored. The scale
    // becomes 2 * 2 = 4 on both axes, without the parent's 3 and -5.
    createScene(parent).update(10, 10);
    vi.restoreAllMocks();
    const transform = billboard.getSceneTransform();
    expect([transform.getScaleX(), transform.getScaleY()]).toEqual([4, 4]);
  });

  it("outlines bounds for diagnostics", () => {
    const box = new Box("blue", 20);
    box.setShowBounds(true);
    const picture = new Picture(createScene(box));
    expect(picture.finished).toBe(false);
    // The box's left column. One differing pixel is enough, whatever the outline looks like.
    const edge = Array.from({ length: 20 }, (_, i) => picture.at(-10, i - 10));
    expect(edge.some((color) => color !== BLUE)).toBe(true);
  });
});

describe("hit tests", () => {
  const hit = (scene: ReturnType<typeof createScene>, x: number, y: number) => {
    // Hit tests go by the places of the latest update. The root node, which comes last in the
    // list, is cut off below.
    scene.update(100, 100);
    return scene.getNodesAt(x, y).slice(0, -1).join(" ");
  };

  it("find nodes through turned, scaled and small parents", () => {
    const [outer, inner] = [new Box("outer", 2), new Box("inner", 10, 4)];
    outer.translate(50, 0);
    outer.rotate(Math.PI / 2);
    outer.scale(2, 1);
    inner.translate(10, 0);
    outer.appendChild(inner);
    const scene = createScene(outer, new Box("top", 200));
    expect(hit(scene, 50, 0)).toBe("top outer");
    // In outer, inner covers 5 to 15 by -2 to 2. Scaled and turned, that is 48 to 52 by 10 to 30
    // in the scene, beyond outer's own box, which doesn't limit its children.
    expect(hit(scene, 51, 29)).toBe("top inner");
    expect(hit(scene, 51, 31)).toBe("top");
    expect(hit(scene, 53, 20)).toBe("top");
    outer.hide();
    expect(hit(scene, 51, 29)).toBe("top");
    expect(hit(scene, 500, 0)).toBe("");
  });

  // The highest bit decides: 6 beats 1, and 4 beats 3. In [2, 3] both reach layer 2, so the
  // topmost wins. A node on no layer isn't hit, and the index -1 leads to the root node.
  it.each([
    [[1, 2, 1], 1],
    [[2, 3], 0],
    [[1, 6], 1],
    [[4, 3], 0],
    [[0], -1],
  ])("among nodes on the layers %j, topmost first, answer number %d", (masks, expected) => {
    const nodes = masks.map((mask) => {
      const box = new Box(String(mask), 10);
      box.setLayers(mask);
      return box;
    });
    // Later children lie on top, so the topmost is added last.
    const scene = createScene(...nodes.toReversed());
    scene.update(10, 10);
    expect(scene.getNodeAt(0, 0)).toBe(nodes[expected] ?? scene.getRootNode());
  });

  it("find a cursor only within the bounds", () => {
    const box = new Box("red", 10);
    box.setCursor("move");
    expect(box.getCursor()).toBe("move");
    expect(box.getCursor(new MutableVector2(4, 4))).toBe("move");
    expect(box.getCursor(new MutableVector2(6, 0))).toBeNull();
  });
});

it("draws the siblings of a node that removes itself meanwhile", () => {
  const leaving = new Box("red", 10);
  vi.spyOn(leaving, "draw").mockImplementation(() => {
    // Cuts the node off from its siblings while they are being drawn; the blue box after it must
    // still get its turn.
    leaving.remove();
    return true;
  });
  expect(new Picture(createScene(leaving, new Box("blue", 10))).at(0, 0)).toBe(BLUE);
});
