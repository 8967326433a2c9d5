import { Cancelled, type Controls } from "./Controls";
import { type Disk, Note, request } from "./Disk";
import type { Network } from "./Network";
import type { FileMap } from "./records";

/** The local server answers at once; a download is drawn out so that one can watch and pause it. */
const PIECES = 10;
const PIECE_TIME = 80;

export class ConnectionLost extends Error {}

export interface UpdateProgress {
  readonly isInstalling: boolean;
  /** Bytes. */
  readonly done: number;
  readonly total: number;
}

/** The device's offline data and its updates. */
export class Updates {
  /** What the last preparation has found, with the pieces of it that have come. */
  prepared: (FileMap & { pieces: number }) | null = null;
  private running: AbortController | null = null;
  private readonly dates: Note<{ readonly applied: number | null; readonly checked?: number }>;

  /** `installed` is the time of the data that came with the container. */
  constructor(
    private readonly system: Disk,
    private readonly controls: Controls,
    network: Network,
    installed: number | null,
  ) {
    this.dates = new Note(system, "updates.json", { applied: installed });
    network.addEventListener("change", () => {
      if (!network.isOnline()) this.running?.abort(new ConnectionLost("The connection is lost"));
    });
  }

  async getLastApplied(): Promise<number | null> {
    return (await this.dates.get()).applied;
  }

  setLastChecked(checked: number): Promise<void> {
    return this.dates.change((dates) => ({ ...dates, checked }));
  }

  async prepare(fileMapUrl: string): Promise<FileMap> {
    const map: FileMap = await (await request(fileMapUrl)).json();
    if (this.prepared?.timestamp !== map.timestamp) this.prepared = { ...map, pieces: 0 };
    return map;
  }

  /** Goes on where an earlier run of the same update has stopped. */
  async perform(url: string, onProgress: (progress: UpdateProgress) => void): Promise<void> {
    this.running = new AbortController();
    const { signal } = this.running;
    const answer = await fetch(url, { signal }).catch((cause) => {
      throw signal.reason ?? new ConnectionLost("The update server is out of reach", { cause });
    });
    if (!answer.ok) throw new Error(`${answer.status} for ${url}`);
    const data = await answer.blob();
    const timestamp = Number(url.split("/").at(-1));
    const total = data.size;
    this.prepared ??= { timestamp, size: total, pieces: 0 };

    for (const { prepared } = this; prepared.pieces < PIECES; prepared.pieces++) {
      onProgress({ isInstalling: false, done: (total * prepared.pieces) / PIECES, total });
      if (prepared.pieces === PIECES / 2) await this.controls.pass("update", signal);
      await new Promise((resolve) => setTimeout(resolve, PIECE_TIME));
      signal.throwIfAborted();
    }
    onProgress({ isInstalling: true, done: total, total });
    await this.system.write("offline-data.json", data);
    await this.dates.change((dates) => ({ ...dates, applied: timestamp }));
    this.prepared = null;
  }

  cancel(): void {
    this.running?.abort(new Cancelled("The update was cancelled"));
  }
}
