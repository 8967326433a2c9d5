import type { Page, Route } from "@playwright/test";

/** Counts the requests whose path ends like this, from now on. */
export function countRequests(page: Page, ending: string): () => number {
  let count = 0;
  page.context().on("request", (request) => {
    if (request.method() === "POST" && new URL(request.url()).pathname.endsWith(ending)) count++;
  });
  return () => count;
}

/** The server gets what was pressed, but its answer is lost. */
export async function loseAnswerToForm(route: Route): Promise<void> {
  if (route.request().method() !== "POST") return route.fallback();
  await route.fetch({ maxRedirects: 0 });
  await route.abort();
}

export const failOnce = (page: Page, path: string) =>
  page.route(`**/qem/${path}*`, (route) => route.abort(), { times: 1 });

/** As a browser does when the last press lies too far back. */
export const refusePopupOnce = (page: Page) =>
  page.evaluate(() => {
    const { open } = window;
    window.open = () => {
      window.open = open;
      return null;
    };
  });
