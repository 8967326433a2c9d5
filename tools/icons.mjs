import { existsSync, readFileSync } from "node:fs";
import { root } from "./folders.mjs";

const iconSet = `${root}node_modules/lucide-static/`;
const drawings = `${root}src/app/public/images/`;

/** From the path under "images/" by which the screens ask for an icon to its name in the set. */
function readTable() {
  return JSON.parse(readFileSync(`${root}src/app/images/icons.json`, "utf8"));
}

/** The set's icon with the stroke of our own drawings. Its shapes stay unfilled whatever fill a screen sets. */
function draw(name) {
  const file = `${iconSet}icons/${name}.svg`;
  if (!existsSync(file))
    throw new Error(`The icon set has no "${name}" (src/app/images/icons.json)`);
  const [, shapes] = /<svg[^>]*>(.*)<\/svg>/s.exec(readFileSync(file, "utf8"));
  return (
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" stroke="currentColor" ' +
    'stroke-width="1.8" stroke-linecap="round" stroke-linejoin="round">' +
    `<g fill="none">${shapes.replace(/\s*\n\s*/g, " ").trim()}</g></svg>\n`
  );
}

/** All icons of the table in one file, which the application fetches ahead of the screens that show them. */
function drawAll() {
  const drawn = Object.entries(readTable()).map(([path, name]) => [
    `images/${path}.svg`,
    draw(name),
  ]);
  return JSON.stringify(Object.fromEntries(drawn));
}

function findIcon(path) {
  const table = readTable();
  if (Object.hasOwn(table, path)) return draw(table[path]);
  const drawing = `${drawings}${path}.svg`;
  return existsSync(drawing) ? readFileSync(drawing) : null;
}

/** Writes the icons of the table into a build, and serves them while developing and testing. */
export function icons() {
  return {
    name: "icons",
    generateBundle() {
      const emit = (fileName, source) => this.emitFile({ type: "asset", fileName, source });
      for (const [path, name] of Object.entries(readTable()))
        emit(`images/${path}.svg`, draw(name));
      emit("images/icons.json", drawAll());
      emit("images/LICENSE.txt", readFileSync(`${iconSet}LICENSE`));
    },
    configureServer({ middlewares }) {
      middlewares.use("/images/icons.json", (_, response) => {
        response.writeHead(200, { "content-type": "application/json" }).end(drawAll());
      });
      middlewares.use((request, response, next) => {
        const [, path] = /^\/images\/([\w/-]+)\.svg$/.exec(request.url) ?? [];
        const icon = path && findIcon(path);
        if (!icon) return next();
        response.writeHead(200, { "content-type": "image/svg+xml" }).end(icon);
      });
    },
  };
}
