import { RuntimeException } from "@/nuvel/core/errors";
import { register } from "@/nuvel/core/registry";
import { get } from "../core/ajax";
import { paths } from "../core/paths";
import type { PresentationModelRecord } from "../records/presentation";
import { PresentationModel } from "./model";

export class PresentationResourceError extends RuntimeException {
  static {
    register(this, "qem.presentation.PresentationResourceError");
  }
}

/** Loads presentation models once; failures are not remembered. */
export class PresentationService {
  static {
    register(this, "qem.presentation.PresentationService");
  }

  private models = new Map<string, PresentationModel>();
  private loading = new Map<string, Promise<PresentationModel>>();

  /** With `fromServer` the server is asked each time, in place of the cache and the offline data. */
  async loadPresentationModel(type: string, fromServer = false): Promise<PresentationModel> {
    if (fromServer) return this.load(type, false);
    const known = this.models.get(type) ?? this.loading.get(type);
    if (known) return known;
    const { loading } = this;
    const promise = this.load(type, true).finally(() => loading.delete(type));
    loading.set(type, promise);
    return promise;
  }

  /** Takes an answer that has been asked for before this library was there. If it fails, the server is asked again. */
  takeAnswer(type: string, answer: Promise<PresentationModelRecord>): void {
    const { loading } = this;
    const model = answer.then(PresentationModel.fromObject).catch(() => this.load(type, true));
    loading.set(type, model);
    model.catch(() => loading.delete(type));
  }

  clear(): void {
    // New maps, not emptied ones: what is still on its way belongs to the old catalogue.
    this.models = new Map();
    this.loading = new Map();
  }

  private async load(type: string, local: boolean): Promise<PresentationModel> {
    const { models } = this;
    try {
      const path = paths.presentation.model(type);
      const model = await get(path, { local, map: PresentationModel.fromObject });
      models.set(type, model);
      return model;
    } catch (error) {
      throw new PresentationResourceError(`Can't load presentation resources for ${type}`, error);
    }
  }
}

export const presentationService = new PresentationService();
