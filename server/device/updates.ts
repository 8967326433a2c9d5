import type { FileMap } from "../../src/containers/records";
import { empty, file, json } from "../http/Answer";
import { notFound } from "../http/Failure";
import type { Router } from "../http/Router";
import type { Catalogue } from "../shop/Catalogue";

const WEEK = 7 * 24 * 60 * 60 * 1000;

/** The sample shop has new data every week, so that nobody is told that theirs are years old. */
const startOfWeek = () => Math.floor(Date.now() / WEEK) * WEEK;

/**
 * The update service, from which containers get their offline data: here the catalogue. Its customers are the
 * operators, so that a test can publish a change ("test/changes") that no other test hears of.
 */
export function addUpdateRoutes(router: Router, catalogue: Catalogue, forTests: boolean): void {
  const changes = new Map<string, number>();
  const latest = (customer: string) => changes.get(customer) ?? startOfWeek();
  const data = Buffer.from(JSON.stringify(catalogue.record));

  router.get("kelo/exportCustomer", (call) => json({ id: call.query.get("opId") }));
  router.get("kelo/latestChange/:customer", (call) =>
    json({ timestamp: latest(call.param("customer")) }),
  );

  router.get("kelo/fileMap/:customer", (call) => {
    const map: FileMap = { timestamp: latest(call.param("customer")), size: data.length };
    return json(map);
  });

  router.get("kelo/download/:customer/:timestamp", (call) => {
    if (Number(call.param("timestamp")) !== latest(call.param("customer"))) {
      throw notFound("Ces données ne sont plus à jour.");
    }
    return file("application/json; charset=utf-8", data);
  });

  if (!forTests) return;
  router.post("test/changes/:customer", (call) => {
    const customer = call.param("customer");
    changes.set(customer, Math.max(Date.now(), latest(customer)) + 1);
    return empty;
  });
}
