import { execFileSync } from 'node:child_process';
import { type Browser, chromium } from 'playwright-core';

/** The browser named in HOVI_BROWSER, else one on the PATH, else the one that comes with the packages. */
export async function openBrowser(): Promise<Browser> {
  const installed =
    process.env.HOVI_BROWSER ?? ['chromium', 'google-chrome', 'chrome'].map(onPath).find(Boolean);
  if (installed) return chromium.launch({ executablePath: installed });
  const packaged = (await import('@sparticuz/chromium')).default;
  return chromium.launch({ executablePath: await packaged.executablePath() });
}

function onPath(name: string): string | undefined {
  try {
    return execFileSync('which', [name], { encoding: 'utf8', stdio: ['ignore', 'pipe', 'ignore'] }).trim();
  } catch {
    return undefined;
  }
}
