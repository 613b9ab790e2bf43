import { execFileSync } from 'node:child_process';
import { type Browser, chromium } from 'playwright-core';

/** The browser named in HOVI_BROWSER, else one on the PATH, else the one that comes with the packages. */
export async function openBrowser(): Promise<Browser> {
  const installed =
    process.env.HOVI_BROWSER ?? ['chromium', 'google-chrome', 'chrome'].map(onPath).find(Boolean);
  if (installed) return chromium.launch({ executablePath: installed });
  return chromium.launch({ executablePath: packagedBrowser() });
}

/** Unpacked by a Node of its own: the package is a module that the test runner can't load. */
function packagedBrowser(): string {
  const script =
    "import chromium from '@sparticuz/chromium'; process.stdout.write(await chromium.executablePath())";
  return execFileSync(process.execPath, ['--input-type=module', '--eval', script], {
    cwd: __dirname,
    encoding: 'utf8',
  });
}

function onPath(name: string): string | undefined {
  try {
    return execFileSync('which', [name], { encoding: 'utf8', stdio: ['ignore', 'pipe', 'ignore'] }).trim();
  } catch {
    return undefined;
  }
}
