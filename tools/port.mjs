import { once } from "node:events";
import { createServer } from "node:net";

/** The port to serve on: by default PORT, else 8080. Ends the process, before anything is built, when it is taken. */
export async function requirePort(wanted = process.env.PORT ?? 8080) {
  const probe = createServer();
  try {
    await once(probe.listen(Number(wanted), "127.0.0.1"), "listening");
  } catch (error) {
    if (error.code !== "EADDRINUSE") throw error;
    console.error(`Port ${wanted} is taken: end what runs there, or set PORT to another one.`);
    process.exit(1);
  }
  const { port } = probe.address();
  probe.close();
  await once(probe, "close");
  return port;
}
