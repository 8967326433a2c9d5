import { readSources } from "./sources.mjs";

/** Classes whose `@inject` has other places for the services than the constructor: they would get each other's. */
export function findSwappedServices() {
  return readSources(/(?<!\.spec)\.ts$/).flatMap(({ file, text }) =>
    [...text.matchAll(/@inject\((.*?)\).*?\bconstructor\((.*?)\) \{/gs)]
      .filter(([, names, parameters]) => {
        const places = names.match(/\w+/g).map((name) => parameters.search(`\\b${name}\\b`));
        const found = places.filter((place) => place >= 0);
        return found.some((place, index) => place < found[index - 1]);
      })
      .map(() => `src/${file} injects services in another order than its constructor takes them`),
  );
}
