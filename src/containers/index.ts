import { installContainer } from "./installContainer";
import { isContainerKind } from "./records";

// The script that the local server puts first into the pages "/as/phone/", "/as/osx/" and "/as/windows/".
const kind = document.currentScript?.dataset["container"];
if (!isContainerKind(kind)) throw new Error(`There is no container "${kind}"`);
installContainer(kind);
