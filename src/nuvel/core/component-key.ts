/** Under this property an element keeps its component: null once that is destroyed. */
export const COMPONENT_KEY = "__nuvel.ui__";
