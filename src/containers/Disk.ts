/** Answers of 400 and above become errors. */
export async function request(url: string, init?: RequestInit): Promise<Response> {
  const answer = await fetch(url, init);
  if (!answer.ok) throw new Error(`${answer.status} for ${url}`);
  return answer;
}

export const encodePath = (path: string) => path.split("/").map(encodeURIComponent).join("/");

/** One area of the device's files, which the local server keeps. */
export class Disk {
  constructor(private readonly baseUrl: string) {}

  getUrl(path: string): string {
    return this.baseUrl + encodePath(path);
  }

  async write(path: string, content: Blob | string): Promise<void> {
    await request(`${this.getUrl(path)}?overwrite=true`, { method: "POST", body: content });
  }

  async read(path: string): Promise<Blob> {
    return (await request(this.getUrl(path))).blob();
  }

  /** Only "not found" means no: a disk that fails has not lost its files. */
  async exists(path: string): Promise<boolean> {
    const { ok, status } = await fetch(this.getUrl(path), { method: "HEAD" });
    if (!ok && status !== 404) throw new Error(`${status} for ${path}`);
    return ok;
  }

  async remove(path: string): Promise<void> {
    await request(this.getUrl(path), { method: "DELETE" });
  }

  /** The paths of a folder's entries. */
  async list(folder: string): Promise<readonly string[]> {
    if (!(await this.exists(folder))) return [];
    return (await (await request(this.getUrl(folder))).json()).files;
  }
}

/** A record in a file, changed by one caller at a time. */
export class Note<T> {
  private last: Promise<unknown> = Promise.resolve();

  constructor(
    private readonly disk: Disk,
    private readonly path: string,
    private readonly initial: T,
  ) {}

  get(): Promise<T> {
    return this.last.then(() => this.read());
  }

  change(change: (old: T) => T | Promise<T>): Promise<void> {
    const changed = this.last.then(async () =>
      this.disk.write(this.path, JSON.stringify(await change(await this.read()))),
    );
    this.last = changed.catch(() => undefined);
    return changed;
  }

  private async read(): Promise<T> {
    const names = await this.disk.list("");
    return names.includes(this.path)
      ? JSON.parse(await (await this.disk.read(this.path)).text())
      : this.initial;
  }
}
