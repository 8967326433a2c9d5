import { isContainerKind } from "../../src/containers/records";
import { type Answer, file } from "../http/Answer";

/** A container offers its objects before the page runs; so the stand-in is the page's first script. */
export function withContainer(answer: Answer, variant: string): Answer {
  if (!isContainerKind(variant) || !answer.type?.startsWith("text/html")) return answer;
  const script = `<script src="./scripts/containers.js" data-container="${variant}"></script>`;
  const page = Buffer.from(answer.body ?? "").toString("utf8");
  return file(answer.type, page.replace("<script", `${script}<script`), answer.headers);
}
