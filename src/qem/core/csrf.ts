/** What requests to the platform server prove their origin with. The session sets it from its state. */
export const csrf: { headerName: string | null; token: string | null } = {
  headerName: null,
  token: null,
};
