// How long a browser takes from a link to the first useful screen: for a newcomer, for somebody signed in, and, on a
// phone's network, for somebody who was there a minute ago. To tell the app's share from the framework's, an app of
// one line, built with the same packages, stands beside them.
import { execFileSync } from 'node:child_process';
import path from 'node:path';
import type { Browser, BrowserContextOptions, Page } from 'playwright-core';
import { openBrowser } from '../../e2e/browser';
import { continueWithGoogle } from '../../e2e/continue-with-google';
import { housemates } from '../../e2e/housemates';
import { spend } from '../../local/household';
import { startBackend } from '../../local/testing';

const ROUNDS = 5;
const root = path.join(__dirname, '../..');
const emptyApp = path.join(root, 'dist/empty-app');
const PHONE = { viewport: { width: 412, height: 915 } };
const PHONE_NETWORK = { offline: false, latency: 200, downloadThroughput: 2e6, uploadThroughput: 1e6 };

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
  process.env.HOVI_BACKEND_SECRET = hovi.secret;
  const storageState = await signedIn(browser, hovi.url);
  const starts: Record<string, () => Promise<number>> = {
    'Empty app': () => timeTo(browser, `${empty.url}/`, 'Empty'),
    'Welcome page': () => timeTo(browser, `${hovi.url}/`, 'sorted'),
    'Home, signed in': () => timeTo(browser, `${hovi.url}/`, 'Home', { storageState }),
  };
  await compare('From a link, nothing known yet', starts);
  await compare('On a phone’s network, here a minute ago', {
    'Empty app': () => timeToReturn(browser, `${empty.url}/`, 'Empty'),
    'Welcome page': () => timeToReturn(browser, `${hovi.url}/`, 'sorted'),
    'Home, first rows': () => timeToReturn(browser, `${hovi.url}/`, 'Groceries', { storageState }),
  });
  await browser.close();
  await Promise.all([hovi.stop(), empty.stop()]);
}

/** Each figure beside that of the first one. */
async function compare(title: string, starts: Record<string, () => Promise<number>>): Promise<void> {
  const times = Object.keys(starts).map((name) => ({ name, ms: [] as number[] }));
  for (let round = 0; round < ROUNDS; round++) {
    for (const row of times) row.ms.push(await starts[row.name]!());
  }
  const base = median(times[0]!.ms);
  console.log(title);
  for (const { name, ms } of times) {
    console.log(
      `  ${name.padEnd(18)}`,
      `${median(ms).toFixed(0).padStart(5)} ms  × ${(median(ms) / base).toFixed(1)}`,
    );
  }
}

/** What the browser of somebody keeps who signed in there before. */
async function signedIn(browser: Browser, url: string) {
  const { people, house } = await housemates('Ada', 'Ben');
  const [ada, ben] = people;
  await spend(ada, house, { [ada.id]: 4000, [ben.id]: 4000 }, { description: 'Groceries' });
  const context = await browser.newContext({ ...PHONE, baseURL: url });
  const page = await context.newPage();
  await page.goto('/sign-in');
  await continueWithGoogle(page, people[0].name, people[0].email);
  const kept = await context.storageState();
  await context.close();
  return kept;
}

/** From an empty cache to the moment the text stands on the screen. */
async function timeTo(browser: Browser, url: string, text: string, options?: BrowserContextOptions) {
  const context = await browser.newContext({ ...PHONE, ...options });
  const page = await context.newPage();
  const begun = performance.now();
  await page.goto(url, { waitUntil: 'commit' });
  await shown(page, text);
  const taken = performance.now() - begun;
  await context.close();
  return taken;
}

/** The same for somebody whose browser has kept what it could from a visit just before. */
async function timeToReturn(browser: Browser, url: string, text: string, options?: BrowserContextOptions) {
  const context = await browser.newContext({ ...PHONE, ...options });
  const before = await context.newPage();
  await before.goto(url);
  await before.getByText(text).first().waitFor();
  await before.waitForLoadState('networkidle');
  await before.close();
  const page = await context.newPage();
  const network = await context.newCDPSession(page);
  await network.send('Network.enable');
  await network.send('Network.emulateNetworkConditions', PHONE_NETWORK);
  const begun = performance.now();
  await page.goto(url, { waitUntil: 'commit' });
  await shown(page, text);
  const taken = performance.now() - begun;
  await context.close();
  return taken;
}

/** Looks at every frame; a locator would look twice in the last half second. */
const shown = (page: Page, text: string) =>
  page.waitForFunction((words) => document.body?.textContent?.includes(words), text, { polling: 'raf' });

const median = (values: number[]) => [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)]!;

main().catch((error) => {
  console.error(error);
  process.exit(1);
});
