import { installPackages } from "./packages.js";

// npm ends only the shell that it started this in.
const shell = process.ppid;
setInterval(() => process.ppid === shell || process.exit(), 500).unref();

installPackages();
const { createServer } = await import("vite");

const isStartedByPerson = process.stdout.isTTY && !process.env.CI;
const server = await createServer({ server: { open: isStartedByPerson } });
try {
  await server.listen();
} catch (error) {
  if (!String(error).includes("already in use")) throw error;
  const { port } = server.config.server;
  console.error(`Port ${port} is taken: end what uses it, or set PORT to another number.`);
  process.exit(1);
}
server.printUrls();
