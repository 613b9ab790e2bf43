/*
 * Plays the specimen screens under /gallery with mouse and keys: a slide that records payments, a
 * row of faces, a floating menu and a folding header. Each journey takes a person of its own,
 * opens one specimen and reads the outcome from the page, by text, ARIA state, focus or position.
 * Counts and positions are read once and don't retry, so a wait comes before them.
 */
import type { Locator, Page } from 'playwright-core';
import { comesToRest } from './at-rest';
import { journey } from './harness';

journey(
  'a payment is committed by a whole slide, by Enter and by Space, and by nothing less',
  async ({ person }) => {
    const { page, open } = await person('Payer');
    await open('/gallery/slide');
    const slide = page.getByRole('button', { name: 'Slide to record $86.40' });
    const recorded = (count: number) => page.getByText(`Payments recorded: ${count}`).waitFor();
    // The work is over and the handle is back.
    const settled = async () => {
      await slide.and(page.locator(':not([aria-disabled=true])')).waitFor();
      await comesToRest(page);
    };

    await drag(page, slide, 0.8);
    await slide.click();
    await settled();
    // Zero stands there from the start too, so it proves something only after settled() has given
    // a wrong payment time to show.
    await recorded(0);

    await drag(page, slide, 1);
    await recorded(1);
    await settled();
    await slide.press('Enter');
    // This one comes right behind the first and must add nothing: the count goes from 1 to 2, and
    // Space later makes it 3.
    await slide.press('Enter');
    await recorded(2);
    await settled();
    await slide.press('Space');
    await recorded(3);
  },
);

/** Slides the handle over so much of its way. */
async function drag(page: Page, slide: Locator, part: number): Promise<void> {
  const box = (await slide.boundingBox())!;
  const y = box.y + box.height / 2;
  // The handle is taken to be as wide as the button is high. On a button of 300 by 60 the pointer
  // starts 30 from the left and has 240 to go: 0.8 lets go after 192, and 1 at the far end.
  const from = box.x + box.height / 2;
  await page.mouse.move(from, y);
  await page.mouse.down();
  await page.mouse.move(from + (box.width - box.height) * part, y, { steps: 12 });
  await page.mouse.up();
}

journey('a face that is held is not picked, and the next press counts', async ({ person }) => {
  const { page, open } = await person('Housemate');
  await open('/gallery/pickers');
  const face = page.getByRole('button', { name: 'Jonas' }).first();
  await face.hover();
  await comesToRest(page);
  const names = page.getByText('Jonas', { exact: true });
  const others = await names.count();
  await page.mouse.down();
  // Locators count from zero: with three names there before, nth(3) exists only once a fourth has
  // come.
  await names.nth(others).waitFor(); // in the bubble above the face
  await page.mouse.up();
  await comesToRest(page);
  expect(await face.getAttribute('aria-pressed')).toBe('false');
  await face.click();
  expect(await face.getAttribute('aria-pressed')).toBe('true');
});

journey('the floating menu opens, chooses and closes by keyboard and by mouse', async ({ person }) => {
  const { page, open } = await person('Traveller');
  await open('/gallery/menu');
  const button = page.getByRole('button', { name: 'Add expense' });
  const scan = page.getByRole('button', { name: 'Scan receipt' });
  await button.waitFor();
  expect(await scan.count()).toBe(0);

  await button.press('Enter');
  await page.keyboard.press('Tab');
  await page.keyboard.press('Enter');
  await page.getByText('Chosen: Scan receipt').waitFor();
  await scan.waitFor({ state: 'detached' });
  expect(await button.evaluate((element) => element === document.activeElement)).toBe(true);

  await button.press('Enter');
  await page.keyboard.press('Escape');
  await scan.waitFor({ state: 'detached' });

  await button.click();
  await page.getByRole('button', { name: 'Enter manually' }).click();
  await page.getByText('Chosen: Scan receipt, Enter manually').waitFor();
  await button.click();
  await page.mouse.click(100, 250);
  await scan.waitFor({ state: 'detached' });
});

journey('a header folds into the bar as the page scrolls, and opens again at the top', async ({ person }) => {
  const { page, open } = await person('Friend');
  await open('/gallery/folding');
  const name = page.getByText('Priya Raman').filter({ visible: true }).first();
  const middle = async () => {
    const box = (await name.boundingBox())!;
    return { x: Math.round(box.x + box.width / 2), y: Math.round(box.y + box.height / 2) };
  };
  await name.waitFor();
  const home = await middle();
  // The wheel scrolls what lies under the pointer, so the pointer has to be over the page first.
  await page.mouse.move(200, 600);

  await page.mouse.wheel(0, 20);
  await comesToRest(page);
  expect(await middle()).toEqual(home);
  await page.mouse.wheel(0, 200);
  await comesToRest(page);
  expect((await middle()).y).toBe(28);
  // No more than 220 were scrolled down, so this is sure to reach the top.
  await page.mouse.wheel(0, -500);
  await comesToRest(page);
  expect(await middle()).toEqual(home);
});
