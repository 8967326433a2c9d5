import { readSources } from "./sources.mjs";

/** Classes that name their services in another order than their constructor: AngularJS hands them over by place. */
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
