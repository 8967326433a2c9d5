import { expose } from "@/zirca/expose";
import { KeptResult } from "@/zirca/KeptResult";
import { DesignArtifact } from "./DesignArtifact";

export interface DesignContentJSON {
  readonly accountId: string;
  readonly revision: number;
  readonly artifactUrl: string;
}

/** Names one published revision of an operator's design content. */
@expose("composer.DesignContent")
export class DesignContent {
  private readonly artifact = new KeptResult(() => DesignArtifact.fromURL(this.artifactUrl));

  constructor(
    private readonly accountId: string,
    private readonly revision: number,
    private readonly artifactUrl: string,
  ) {}

  static fromJSON({ accountId, revision, artifactUrl }: DesignContentJSON): DesignContent {
    return new DesignContent(accountId, revision, artifactUrl);
  }

  loadArtifact(): Promise<DesignArtifact> {
    return this.artifact.get();
  }

  getAccountId(): string {
    return this.accountId;
  }

  getRevision(): number {
    return this.revision;
  }

  getArtifactUrl(): string {
    return this.artifactUrl;
  }
}
