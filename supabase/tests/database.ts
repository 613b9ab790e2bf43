import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import path from 'node:path';
import type { Home } from '../../scripts/bench/house-of-ten-thousand';

type Started = { home: Home; url: string; key: string; secret: string };

let running: ChildProcess;

/** Starts a backend for this test file alone; with `--houses` it has some in it, and answers the oldest one. */
export async function startDatabase(...options: '--houses'[]): Promise<Started> {
  const script = path.join(__dirname, 'database-process.ts');
  const stdio = ['ignore', 'inherit', 'inherit', 'ipc'] as const;
  running = spawn(process.execPath, ['--import', 'tsx', script, ...options], { stdio: [...stdio] });
  const [started] = await once(running, 'message');
  return started;
}

export async function stopDatabase(): Promise<void> {
  running.disconnect();
  await once(running, 'exit');
}

/** Runs SQL with all rights; answers the rows of its last statement. */
export async function query<T = Record<string, unknown>>(sql: string): Promise<T[]> {
  running.send(sql);
  const [{ rows, error }] = await once(running, 'message');
  if (error) throw new Error(`${error}\n${sql}`);
  return rows;
}
