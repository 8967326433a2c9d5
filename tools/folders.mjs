import { fileURLToPath } from "node:url";

export const root = fileURLToPath(new URL("..", import.meta.url));

/** Runs that set different RUN_NAMEs keep their builds, caches and data apart, and can share a checkout. */
const own = process.env.RUN_NAME && `${root}.cache/runs/${process.env.RUN_NAME}`;

export const cacheFolder = own || `${root}.cache`;
const distFolder = own ? `${own}/dist` : `${root}dist`;
/** What `npm run build` has made, for web servers and tests. */
export const applicationFolder = `${distFolder}/application`;
/** What `npm start` has made for itself. */
export const startFolder = `${distFolder}/start`;
/** Where a build grows, as the last one may be served meanwhile. */
export const buildFolder = `${distFolder}/building`;
export const serverFolder = `${distFolder}/server`;
/** Accounts, orders, photos and projects of the server that `npm start` and `npm run dev` run. */
export const dataFolder = own ? `${own}/data` : `${root}server/data`;
