// How long a browser takes from a link to the first useful screen: for a newcomer, for somebody signed in, and, to
// tell the app's share from the framework's, for an app of one line built with the same packages.
import { execFileSync } from 'node:child_process';
import path from 'node:path';
import type { Browser, BrowserContextOptions } from 'playwright-core';
import { openBrowser } from '../../e2e/browser';
import { continueWithGoogle } from '../../e2e/continue-with-google';
import { housemates } from '../../e2e/housemates';
import { startBackend } from '../../local/testing';

const ROUNDS = 7;
const root = path.join(__dirname, '../..');
const emptyApp = path.join(root, 'dist/empty-app');
const PHONE = { viewport: { width: 412, height: 915 } };

async function main(): Promise<void> {
  execFileSync(
    process.execPath,
    [path.join(root, 'node_modules/expo/bin/cli'), 'export', '--platform', 'web', '--output-dir', emptyApp],
    { cwd: path.join(__dirname, 'empty-app'), env: { ...process.env, CI: '1', EXPO_NO_TELEMETRY: '1' } },
  );
  const [hovi, empty, browser] = await Promise.all([
    startBackend({ app: path.join(root, 'dist/web') }),
    startBackend({ app: emptyApp }),
    openBrowser(),
  ]);
  process.env.HOVI_BACKEND_URL = hovi.url;
  process.env.HOVI_BACKEND_KEY = hovi.key;
  const storageState = await signedIn(browser, hovi.url);
  const starts: Record<string, () => Promise<number>> = {
    'Empty app': () => timeTo(browser, `${empty.url}/`, 'Empty'),
    'Welcome page': () => timeTo(browser, `${hovi.url}/`, /sorted/),
    'Home, signed in': () => timeTo(browser, `${hovi.url}/`, 'Home', { storageState }),
  };
  const times = Object.keys(starts).map((name) => ({ name, ms: [] as number[] }));
  for (let round = 0; round < ROUNDS; round++) {
    for (const row of times) row.ms.push(await starts[row.name]!());
  }
  const base = median(times[0]!.ms);
  for (const { name, ms } of times) {
    console.log(
      name.padEnd(16),
      `${median(ms).toFixed(0).padStart(5)} ms  × ${(median(ms) / base).toFixed(1)}`,
    );
  }
  await browser.close();
  await Promise.all([hovi.stop(), empty.stop()]);
}

/** What the browser of somebody keeps who signed in there before. */
async function signedIn(browser: Browser, url: string) {
  const { people } = await housemates('Ada', 'Ben');
  const context = await browser.newContext({ ...PHONE, baseURL: url });
  const page = await context.newPage();
  await page.goto('/sign-in');
  await continueWithGoogle(page, people[0]!.name, people[0]!.email);
  const kept = await context.storageState();
  await context.close();
  return kept;
}

/** From an empty cache to the moment the text stands on the screen. */
async function timeTo(browser: Browser, url: string, text: string | RegExp, options?: BrowserContextOptions) {
  const context = await browser.newContext({ ...PHONE, ...options });
  const page = await context.newPage();
  const begun = performance.now();
  await page.goto(url, { waitUntil: 'commit' });
  await page.getByText(text).first().waitFor();
  const taken = performance.now() - begun;
  await context.close();
  return taken;
}

const median = (values: number[]) => [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)]!;

main().catch((error) => {
  console.error(error);
  process.exit(1);
});
