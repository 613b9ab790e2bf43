import { mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import type { Browser, BrowserContext, Page } from 'playwright-core';
import { type RunningBackend, startBackend } from '../local/testing';
import { openBrowser } from './browser';

const PHONE = { width: 412, height: 915 };
const FAILURES = path.join(__dirname, '../.local/journeys');

/** One person with a phone of their own. */
export type Person = {
  name: string;
  page: Page;
  /** Opens a path of the app, as a link or a reload would. */
  open(route: string): Promise<void>;
};

type Journey = {
  backend: RunningBackend;
  /** A person with the app open at its start. */
  person(name: string): Promise<Person>;
};

let backend: RunningBackend;
let browser: Browser;

beforeAll(async () => {
  [backend, browser] = await Promise.all([
    startBackend({ app: process.env.HOVI_WEB_APP ?? 'dist/web' }),
    openBrowser(),
  ]);
});

afterAll(async () => {
  await browser?.close();
  await backend?.stop();
});

/** A test that does what people do; when it fails, every phone's screen and console are kept. */
export function journey(title: string, steps: (journey: Journey) => Promise<void>): void {
  test(title, async () => {
    const phones: { name: string; context: BrowserContext; page: Page; log: string[] }[] = [];
    const person = async (name: string): Promise<Person> => {
      const context = await browser.newContext({
        viewport: PHONE,
        hasTouch: true,
        locale: 'en-AU',
        timezoneId: 'Australia/Sydney',
        baseURL: backend.url,
      });
      context.setDefaultTimeout(15_000);
      const page = await context.newPage();
      const log: string[] = [];
      page.on('console', (message) => log.push(`${message.type()}: ${message.text()}`));
      page.on('pageerror', (error) => log.push(`uncaught: ${error.stack ?? error.message}`));
      phones.push({ name, context, page, log });
      await page.goto('/');
      return { name, page, open: async (route) => void (await page.goto(route)) };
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
  }, 120_000);
}
