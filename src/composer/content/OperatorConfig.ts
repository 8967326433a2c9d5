import { Config } from "@/zirca/Config";
import { fetch } from "@/zirca/fetch";
import { DesignContent, type DesignContentJSON } from "./DesignContent";

export interface OperatorConfigJSON {
  readonly designContent: DesignContentJSON;
}

const config = new Config("designContent");

/** What the design content service says about an operator. */
export class OperatorConfig {
  constructor(private readonly designContent: DesignContent) {}

  static async fromOperator(
    operatorId: string,
    designContentRevision?: string | number | null,
    draftMode = false,
  ): Promise<OperatorConfig> {
    const parameters = [];
    if (designContentRevision != null)
      parameters.push(`designContentRevision=${encodeURIComponent(designContentRevision)}`);
    if (draftMode) parameters.push("draftMode=true");
    const query = parameters.length > 0 ? `?${parameters.join("&")}` : "";
    const url = `${config.getString("serviceUrl")}/config/${encodeURIComponent(operatorId)}${query}`;
    return fetch(url, { acceptType: OperatorConfig, mode: "cors", cache: "no-store" });
  }

  static fromJSON(json: OperatorConfigJSON): OperatorConfig {
    return new OperatorConfig(DesignContent.fromJSON(json.designContent));
  }

  getDesignContent(): DesignContent {
    return this.designContent;
  }
}
