import { execFileSync } from 'node:child_process';
import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { type Browser, type BrowserServer, chromium } from 'playwright-core';

export async function openBrowser(): Promise<Browser> {
  return chromium.launch({ executablePath: browserPath() });
}

/** One that several processes share: each sees only the pages of its own. */
export async function serveBrowser(): Promise<BrowserServer> {
  return chromium.launchServer({ executablePath: browserPath() });
}

/** The browser named in HOVI_BROWSER, else one on the PATH, else the one that comes with the packages. */
function browserPath(): string {
  return (
    process.env.HOVI_BROWSER ??
    ['chromium', 'google-chrome', 'chrome'].map(onPath).find(Boolean) ??
    packagedBrowser()
  );
}

/** Unpacked aside and then moved into place, so that nobody ever starts half a browser. */
function packagedBrowser(): string {
  const about = path.join(__dirname, '../node_modules/@sparticuz/chromium/package.json');
  const { version } = JSON.parse(fs.readFileSync(about, 'utf8'));
  const home = path.join(os.tmpdir(), `hovi-browser-${version}`);
  if (!fs.existsSync(home)) {
    const aside = fs.mkdtempSync(`${home}-`);
    // By a Node of its own: the package is a module that the test runner can't load.
    const script = "import chromium from '@sparticuz/chromium'; await chromium.executablePath()";
    execFileSync(process.execPath, ['--input-type=module', '--eval', script], {
      cwd: __dirname,
      env: { ...process.env, TMPDIR: aside },
    });
    try {
      fs.renameSync(aside, home);
    } catch (error) {
      // Somebody else was quicker.
      fs.rmSync(aside, { recursive: true });
      if (!fs.existsSync(home)) throw error;
    }
  }
  return path.join(home, 'chromium');
}

function onPath(name: string): string | undefined {
  try {
    return execFileSync('which', [name], { encoding: 'utf8', stdio: ['ignore', 'pipe', 'ignore'] }).trim();
  } catch {
    return undefined;
  }
}
