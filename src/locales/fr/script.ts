import "./firstTexts";

qem.addToLibraries(() => import("./otherTexts"));
