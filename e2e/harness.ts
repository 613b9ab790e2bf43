import { randomUUID } from 'node:crypto';
import { mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { type Browser, type BrowserContext, chromium, type Locator, type Page } from 'playwright-core';
import { type RunningBackend, startBackend, type TestPerson } from '../local/testing';
import { continueWithGoogle } from './continue-with-google';

const PHONE = { width: 412, height: 915 };
/** In milliseconds. Only a failure reaches it: a busy machine takes its time. */
const STEP_LIMIT = 60_000;
jest.setTimeout(5 * STEP_LIMIT);
const FAILURES = path.join(__dirname, '../.local/journeys');

/** One person with a phone of their own. */
export type Person = {
  name: string;
  page: Page;
  /** Opens the sign-in screen and signs in there. */
  signIn(): Promise<void>;
  /** Signs in where a sign-in page stands already, and waits until the app has led them on. */
  continueWithGoogle(): Promise<void>;
  /** Opens a path of the app, as a link or a reload would. */
  open(route: string): Promise<void>;
};

type Journey = {
  backend: RunningBackend;
  /** A person with the app open at its start: by name somebody new, or the holder of an account. */
  person(who: string | Pick<TestPerson, 'name' | 'email'>): Promise<Person>;
};

/** Faster than any person: the app takes such a press for the second half of a double press. */
const BETWEEN_PRESSES_MS = 160;

let backend: RunningBackend;
let browser: Browser;

/** Lets a moment pass between two presses on one phone. */
function pressAsPeopleDo(page: Page): void {
  const locators = Object.getPrototypeOf(page.locator('body')) as Pick<Locator, 'click'> & { calm?: boolean };
  if (locators.calm) return;
  locators.calm = true;
  const { click } = locators;
  const last = new WeakMap<Page, number>();
  locators.click = async function (this: Locator, options) {
    const at = last.get(this.page()) ?? Number.NEGATIVE_INFINITY;
    const early = at + BETWEEN_PRESSES_MS - performance.now();
    if (early > 0) await new Promise((resolve) => setTimeout(resolve, early));
    await click.call(this, options);
    last.set(this.page(), performance.now());
  };
}

beforeAll(async () => {
  const shared: { backend: RunningBackend; browser: string } = JSON.parse(process.env.HOVI_JOURNEYS!);
  browser = await chromium.connect(shared.browser);
  moveTo(shared.backend);
});

afterAll(() => browser?.close());

/** Gives the journeys of a file a backend of their own, for what would reach the people of all others. */
export function apartFromOthers(): void {
  beforeAll(async () => moveTo(await startBackend({ app: process.env.HOVI_WEB_APP ?? 'dist/web' })));
  afterAll(() => backend.stop());
}

function moveTo(next: RunningBackend): void {
  backend = next;
  // Accounts that journeys make beforehand belong to the same backend.
  process.env.HOVI_BACKEND_URL = backend.url;
  process.env.HOVI_BACKEND_KEY = backend.key;
  process.env.HOVI_BACKEND_SECRET = backend.secret;
}

/** A test that does what people do; when it fails, every phone's screen and console are kept. */
export function journey(title: string, steps: (journey: Journey) => Promise<void>): void {
  test(title, async () => {
    const phones: { name: string; context: BrowserContext; page: Page; log: string[] }[] = [];
    const person: Journey['person'] = async (who) => {
      const { name, email } =
        typeof who === 'string' ? { name: who, email: `${randomUUID().slice(0, 8)}@example.com` } : who;
      const context = await browser.newContext({
        viewport: PHONE,
        hasTouch: true,
        locale: 'en-AU',
        timezoneId: 'Australia/Sydney',
        baseURL: backend.url,
      });
      context.setDefaultTimeout(STEP_LIMIT);
      const page = await context.newPage();
      pressAsPeopleDo(page);
      const log: string[] = [];
      page.on('console', (message) => log.push(`${message.type()}: ${message.text()}`));
      page.on('pageerror', (error) => log.push(`uncaught: ${error.stack ?? error.message}`));
      phones.push({ name, context, page, log });
      await page.goto('/');
      return {
        name,
        page,
        signIn: async () => {
          await page.goto('/sign-in');
          await continueWithGoogle(page, name, email);
        },
        continueWithGoogle: () => continueWithGoogle(page, name, email),
        open: async (route) => void (await page.goto(route)),
      };
    };
    try {
      await steps({ backend, person });
    } catch (error) {
      mkdirSync(FAILURES, { recursive: true });
      for (const { name, page, log } of phones) {
        const file = path.join(FAILURES, `${title} - ${name}`.replace(/[^\w -]/g, ''));
        await page.screenshot({ path: `${file}.png` }).catch(() => {});
        writeFileSync(`${file}.log`, log.join('\n'));
      }
      throw error;
    } finally {
      await Promise.all(phones.map(({ context }) => context.close()));
    }
  });
}
