/** The container's name for its project store; nothing outside the device answers to it. */
const DEFAULT_CONTAINER_BASE = "projects.localhost/";

/** Keeps the newer editors' projects on the device. */
export class TenzoOfflineStorageService {
  static readonly DEFAULT_CONTAINER_BASE_URL = `http://${DEFAULT_CONTAINER_BASE}`;
}
