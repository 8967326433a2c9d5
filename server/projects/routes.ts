import { paths } from "../../src/qem/core/paths";
import type { ProjectResourcesRecord } from "../../src/qem/records/projects";
import { REQUEST_ID } from "../../src/qem/records/session";
import { readItem } from "../cart/readItem";
import { empty, file, json } from "../http/Answer";
import type { Call } from "../http/Call";
import { badRequest, notFound } from "../http/Failure";
import type { Router } from "../http/Router";
import type { Sessions } from "../session/Sessions";
import type { ProjectContent, Projects } from "./Projects";

export function addProjectRoutes(router: Router, sessions: Sessions, projects: Projects): void {
  const { projects: path } = paths;

  const userOf = async (call: Call) => (await sessions.requireUser(call)).userId;

  const readContent = (body: Readonly<Record<string, unknown>>): ProjectContent => {
    const { cartItem, thumbnailDataUrl } = body;
    return {
      cartItem: readItem(cartItem),
      thumbnailDataUrl: typeof thumbnailDataUrl === "string" ? thumbnailDataUrl : null,
    };
  };

  const readText = async (call: Call) => {
    const text = await call.json();
    if (typeof text !== "string") throw badRequest("Expected a text as body");
    return text;
  };

  router.get(path.projects, async (call) => json(projects.listOf(await userOf(call))));

  router.post(path.projects, async (call) => {
    const userId = await userOf(call);
    const body = await call.record();
    const [name, description] = [body["name"], body["description"]].map((text) =>
      String(text ?? ""),
    ) as [string, string];
    const requestId = call.query.get(REQUEST_ID);
    return json(await projects.create(userId, name, description, readContent(body), requestId));
  });

  router.put(path.project(":id"), async (call) => {
    const userId = await userOf(call);
    const content = readContent(await call.record());
    return json(await projects.save(userId, call.param("id"), content));
  });

  router.delete(path.project(":id"), async (call) => {
    await projects.delete(await userOf(call), call.param("id"));
    return empty;
  });

  router.put(path.name(":id"), async (call) => {
    await projects.describe(await userOf(call), call.param("id"), { name: await readText(call) });
    return empty;
  });

  router.put(path.description(":id"), async (call) => {
    const description = await readText(call);
    await projects.describe(await userOf(call), call.param("id"), { description });
    return empty;
  });

  router.get(path.project(":id"), async (call) => {
    const userId = await userOf(call);
    const { descriptor } = projects.get(userId, call.param("id"));
    const { cartItem } = await projects.content(userId, call.param("id"));
    return json({ descriptor, cartItem });
  });

  router.get(path.tenzo(":id"), async (call) =>
    json((await projects.content(await userOf(call), call.param("id"))).cartItem),
  );

  router.get(path.resources(":id"), async (call) => {
    const { cartItem } = await projects.content(await userOf(call), call.param("id"));
    const text = JSON.stringify(cartItem);
    const all = (pattern: RegExp) => [
      ...new Set([...text.matchAll(pattern)].map(([, found = ""]) => found)),
    ];
    const resources: ProjectResourcesRecord = {
      backgroundUris: all(/"(qem:\/resources\/\w{3}\/backgrounds[^"]*)"/g),
      clipartUris: all(/"(qem:\/resources\/\w{3}\/cliparts[^"]*)"/g),
      decoEffectGroupIds: all(/"decoEffectGroupId":"([^"]+)"/g),
    };
    return json(resources);
  });

  router.get(path.preview(":id"), async (call) => {
    const { thumbnailDataUrl } = await projects.content(await userOf(call), call.param("id"));
    const [, type, data] =
      /^data:(image\/(?:png|jpeg|webp));base64,(.*)$/.exec(thumbnailDataUrl ?? "") ?? [];
    if (!type || !data) throw notFound("Ce projet n’a pas d’aperçu.");
    return file(type, Buffer.from(data, "base64"));
  });
}
