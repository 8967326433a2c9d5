import { runPackage } from "./setup.mjs";

// The Angular compiler checks the templates as well as the types.
runPackage("ngc", "-p", "tsconfig.json");
runPackage("biome", "ci", "--error-on-warnings");
console.log("Types and lint: fine.");
