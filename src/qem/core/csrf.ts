interface Csrf {
  headerName: string | null;
  token: string | null;
  /** Asks the server for the present token. */
  renew: () => Promise<unknown>;
}

/** What requests to the platform server prove their origin with. The session sets it from its state. */
export const csrf: Csrf = { headerName: null, token: null, renew: async () => undefined };
