import type { Locator, Page } from 'playwright-core';

/** Makes it the smallest phone, with the largest letters. Shows once a page is opened anew. */
export async function showInLargeLetters(page: Page): Promise<void> {
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Page.enable');
  await devtools.send('Page.setFontSizes', { fontSizes: { standard: 32 } });
  await page.setViewportSize({ width: 320, height: 568 });
}

/** Waits until a field can be seen whole in what the phone's keyboard leaves. */
export async function seenAboveKeyboard(page: Page, field: Locator): Promise<void> {
  await page.setViewportSize({ width: 320, height: 318 });
  const shown = await field.elementHandle();
  await page.waitForFunction((element) => {
    element!.scrollIntoView({ block: 'center' });
    const { x, top, bottom } = element!.getBoundingClientRect();
    return [top + 2, bottom - 2].every((y) => document.elementFromPoint(x + 20, y) === element);
  }, shown);
}
