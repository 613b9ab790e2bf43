import { once } from 'node:events';
import { parentPort, Worker } from 'node:worker_threads';
import { readPhoto } from './reader';
import type { ReadLine } from './recogniser';

let thread: Worker | undefined;
let last: Promise<unknown> = Promise.resolve();

/** Reads a photo beside the server, one after the other: so many pixels would hold up all its other answers. */
export function readPhotoAside(photo: Buffer): Promise<ReadLine[] | null> {
  const lines = last.then(async () => {
    thread ??= startThread();
    thread.postMessage(photo);
    const [answer] = await once(thread, 'message');
    return answer;
  });
  last = lines.catch(() => {
    thread = undefined;
  });
  return lines;
}

function startThread(): Worker {
  // A thread begins without what reads TypeScript.
  const started = new Worker(`require('tsx/cjs'); require(${JSON.stringify(__filename)});`, { eval: true });
  started.unref();
  return started;
}

// In the thread itself.
parentPort?.on('message', async (photo: Uint8Array) =>
  parentPort?.postMessage(await readPhoto(Buffer.from(photo))),
);
