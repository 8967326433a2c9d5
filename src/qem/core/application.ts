/** What the libraries read of the application around them. Pages without one use them as well. */
export interface ApplicationObject {
  readonly runtime: string;
  readonly platform: string;
  readonly device: string | undefined;
  readonly version: string | undefined;
  readonly operatorId: string;
  readonly locale: string;
  readonly country: string;
  readonly buildType: string;
  readonly OSName: string | undefined;
  readonly OSVersion: string | undefined;
  readonly BrowserName: string | undefined;
  getOriginalBaseURL(): string;
}

export function getOptApplication(): ApplicationObject | undefined {
  const { vrxApp } = globalThis as { vrxApp?: ApplicationObject };
  return typeof vrxApp === "object" && vrxApp !== null ? vrxApp : undefined;
}
