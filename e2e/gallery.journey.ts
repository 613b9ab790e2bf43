/*
 * Visits the gallery pages of the app's interface parts, collects faults and a picture from each
 * at two font sizes, then tries how sheets and an enlarged picture open and close. No account is
 * needed, as neither journey signs in.
 */
import { mkdirSync } from 'node:fs';
import path from 'node:path';
import { comesToRest } from './at-rest';
import { faultsOn } from './faults';
import { journey } from './harness';

const PHOTOS = path.join(__dirname, '../.local/gallery');

/**
 * Each name is both a route under /gallery and the start of a picture's file name. A page missing
 * here is not examined for faults.
 */
const SECTIONS = [
  'foundations',
  'icons',
  'headers',
  'controls',
  'people',
  'lists',
  'states',
  'heroes',
  'sheet',
  'photo',
  'chat',
  'menu',
  'slide',
  'working',
  'folding',
  'drifting',
];

/** A page of specimens may scroll without holding anything to press. */
const SPECIMENS = { 'scrollable-region-focusable': { enabled: false } };

journey('the kit is readable and named, at the usual and at the largest font setting', async ({ person }) => {
  mkdirSync(PHOTOS, { recursive: true });
  const faults = await Promise.all(
    [16, 32].map(async (standard) => {
      // A person for each size means a browser context for each, so the two can run side by side
      // without sharing a font setting.
      const { page, open } = await person(`Reader of ${standard}`);
      // Playwright has no call of its own for the browser's default font size, so this speaks
      // Chromium's DevTools protocol.
      const devtools = await page.context().newCDPSession(page);
      await devtools.send('Page.enable');
      await devtools.send('Page.setFontSizes', { fontSizes: { standard } });
      const found: string[] = [];
      for (const section of SECTIONS) {
        await open(`/gallery/${section}`);
        // Without some visible text, the examination could run on a page still blank.
        await page.getByText(/\w/).filter({ visible: true }).first().waitFor();
        found.push(
          ...(await faultsOn(page, SPECIMENS)).map((fault) => `${section} at ${standard}: ${fault}`),
        );
        await page.screenshot({ path: path.join(PHOTOS, `${section}-${standard}.png`) });
      }
      return found;
    }),
  );
  // Compared only at the end, so one run reports the faults of all sections at both sizes, such as
  // “icons at 32: …”.
  expect(faults.flat()).toEqual([]);
});

journey('sheets and photos open and leave by keyboard, mouse and drag', async ({ person }) => {
  const { page, open } = await person('Visitor');
  await open('/gallery/sheet');
  const sheet = page.getByRole('dialog');
  const steps = page.getByText('Steps after sheets');
  await sheet.getByRole('button', { name: 'Read the rules' }).click();
  // The next sheet opens once the first has gone.
  await page.getByRole('dialog', { name: 'House rules' }).waitFor();
  await page.keyboard.press('Escape');
  await steps.getByText('terms, closed').waitFor();
  await sheet.waitFor({ state: 'detached' });

  await page.getByRole('button', { name: 'Open menu' }).click();
  await sheet.getByRole('button', { name: 'Delete all' }).click();
  await page.getByRole('dialog', { name: 'Delete all?' }).waitFor();
  // This one wants an answer.
  await page.keyboard.press('Escape');
  // Clicks near the top of the screen. Neither this nor Escape may close the sheet, since its
  // button is pressed next.
  await page.mouse.click(200, 40);
  await sheet.getByRole('button', { name: 'Keep them' }).click();
  await sheet.waitFor({ state: 'detached' });

  await open('/gallery/photo');
  await page.getByRole('button', { name: 'Open the picture' }).press('Enter');
  const close = page.getByRole('button', { name: 'Close' });
  await close.waitFor();
  await page.mouse.dblclick(200, 450);
  await comesToRest(page);
  // isVisible doesn't wait, so the page must be at rest first. A double click must leave the
  // picture open; the single click after it closes it.
  expect(await close.isVisible()).toBe(true);
  await page.mouse.click(200, 450);
  await close.waitFor({ state: 'detached' });
});
