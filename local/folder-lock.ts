import { createHash } from 'node:crypto';
import { rmSync } from 'node:fs';
import { connect, createServer, type Server } from 'node:net';
import { tmpdir } from 'node:os';
import path from 'node:path';

/**
 * Keeps a second server away from the folder, since two at once would ruin the database in it. The lock is a
 * socket that somebody answers: a killed process stops answering, so nothing has to be cleared away by hand.
 */
export async function lockFolder(folder: string): Promise<Server> {
  const name = `hovi-${createHash('sha256').update(path.resolve(folder)).digest('hex').slice(0, 16)}`;
  const address = process.platform === 'win32' ? `\\\\.\\pipe\\${name}` : path.join(tmpdir(), `${name}.sock`);
  const first = await listen(address);
  if (first) return first;
  if (!(await answers(address))) {
    rmSync(address, { force: true });
    const second = await listen(address);
    if (second) return second;
  }
  throw new Error(`A backend already runs with the data in ${folder}. Stop it first.`);
}

/** Null when the address is taken. */
function listen(address: string): Promise<Server | null> {
  return new Promise((resolve, reject) => {
    const server = createServer((socket) => socket.destroy());
    server.once('error', (error: NodeJS.ErrnoException) =>
      error.code === 'EADDRINUSE' ? resolve(null) : reject(error),
    );
    server.listen(address, () => resolve(server.unref()));
  });
}

function answers(address: string): Promise<boolean> {
  return new Promise((resolve) => {
    const socket = connect(address);
    socket.once('connect', () => resolve(true)).once('error', () => resolve(false));
    socket.once('close', () => socket.destroy());
  });
}
