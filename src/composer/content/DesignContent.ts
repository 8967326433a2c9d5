import { cacheResult } from "@/zirca/cache";
import { expose } from "@/zirca/expose";
import { DesignArtifact } from "./DesignArtifact";

export interface DesignContentJSON {
  readonly accountId: string;
  readonly revision: number;
  readonly artifactUrl: string;
}

/** Names one published revision of an operator's design content. */
@expose("composer.DesignContent")
export class DesignContent {
  constructor(
    private readonly accountId: string,
    private readonly revision: number,
    private readonly artifactUrl: string,
  ) {}

  static fromJSON({ accountId, revision, artifactUrl }: DesignContentJSON): DesignContent {
    return new DesignContent(accountId, revision, artifactUrl);
  }

  @cacheResult
  loadArtifact(): Promise<DesignArtifact> {
    return DesignArtifact.fromURL(this.artifactUrl);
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
