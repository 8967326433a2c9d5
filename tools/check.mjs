import { findImportsAgainstOrder } from "./folderOrders.mjs";
import { findSwappedServices } from "./injectedNames.mjs";
import { findMissingNames } from "./missingNames.mjs";
import { findEscapingImports } from "./relativeImports.mjs";
import { runPackage } from "./setup.mjs";

const faults = [
  ...findEscapingImports(),
  ...findImportsAgainstOrder(),
  ...findMissingNames(),
  ...findSwappedServices(),
];
if (faults.length > 0) {
  console.error(faults.join("\n"));
  process.exit(1);
}

// The Angular compiler checks the templates as well as the types.
runPackage("ngc", "-p", "tsconfig.json");
runPackage("biome", "ci", "--error-on-warnings");
console.log("Types and lint: fine.");
