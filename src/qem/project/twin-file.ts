/** Where a device keeps its files. */
interface Files {
  read(path: string): Promise<string>;
  write(path: string, text: string): Promise<unknown>;
}

/** JSON on a device, with a copy: a full disk, or the end of the application, leaves half of what is being written. */
export class TwinFile {
  constructor(
    private readonly files: Files,
    private readonly path: string,
    private readonly copy: string,
  ) {}

  async read(): Promise<string> {
    return (
      (await this.readSound(this.path)) ??
      (await this.readSound(this.copy)) ??
      this.files.read(this.path)
    );
  }

  async write(text: string): Promise<void> {
    // The copy of a damaged file is all that is left.
    if (await this.readSound(this.path)) await this.files.write(this.copy, text);
    await this.files.write(this.path, text);
  }

  private async readSound(path: string): Promise<string | null> {
    try {
      const text = await this.files.read(path);
      JSON.parse(text);
      return text;
    } catch {
      return null;
    }
  }
}
