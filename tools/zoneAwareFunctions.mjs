import { transformAsync } from "@babel/core";

/** Runs a generator as an async function, on whatever the page's `Promise` is at that time. */
function zoneAware(generator) {
  return function (...values) {
    return new Promise((resolve, reject) => {
      const work = generator.apply(this, values);
      const proceed = (method, result) => {
        try {
          const { done, value } = work[method](result);
          if (done) resolve(value);
          else Promise.resolve(value).then(next, fail);
        } catch (error) {
          reject(error);
        }
      };
      const next = (result) => proceed("next", result);
      const fail = (error) => proceed("throw", error);
      next();
    });
  };
}

const helper = "virtual:zone-aware";

/**
 * The application's screens update when the work that an event started has settled, which zones find out by
 * the promises that they have put in place of the platform's. Native async functions never use those: what a
 * screen changes after an `await` would show only at the next click. As generators they do.
 */
export function zoneAwareFunctions() {
  return {
    name: "zone-aware-functions",
    // Behind the compilers, whose output it reads.
    enforce: "post",
    resolveId: (id) => (id === helper ? `\0${helper}` : null),
    load: (id) => (id === `\0${helper}` ? `export ${zoneAware}` : null),
    transform: {
      filter: { id: /\/src\/[^?]*\.ts(\?|$)/, code: /\basync\b/ },
      handler: async (source, id) => {
        const { code, map } = await transformAsync(source, {
          filename: id,
          babelrc: false,
          configFile: false,
          browserslistConfigFile: false,
          compact: false,
          sourceMaps: true,
          plugins: [
            ["@babel/plugin-transform-async-to-generator", { module: helper, method: "zoneAware" }],
            "@babel/plugin-transform-async-generator-functions",
          ],
        });
        return { code, map };
      },
    },
  };
}
