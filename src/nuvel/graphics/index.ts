export { Bounds2 } from "./bounds2";
export { Box2 } from "./box2";
export { Line2 } from "./line2";
export { Matrix3 } from "./matrix3";
export { Path } from "./path";
export { Polygon2 } from "./polygon2";
export { Vector2 } from "./vector2";
