/*
 * Draws a receipt as a web page, photographs it and takes the picture through the app until an
 * expense is logged. The picture goes in by the file chooser, the lines are shared out in the
 * split sheet, and the saved rows are then read from the database as Ada. The amounts printed on
 * the receipt decide what is expected at the end, so the two have to be changed together.
 */
import type { Page } from 'playwright-core';
import { journey } from './harness';
import { housemates } from './housemates';

/** A photo taken at a slant, with half of the paper in a shadow. */
async function pictureOf(page: Page, text: string): Promise<Buffer> {
  // A page of its own leaves the app's page as it is. With a zoom of 3, the 2160 by 2100 pixels
  // leave room for a layout of 720 by 700.
  const paper = await page.context().newPage();
  await paper.setViewportSize({ width: 2160, height: 2100 });
  await paper.setContent(`<body style="margin: 0; zoom: 3; background: linear-gradient(100deg, #555, #fff 60%) fixed">
    <pre style="font: 20px monospace; padding: 40px; rotate: 1deg">${text}</pre>`);
  const buffer = await paper.screenshot();
  await paper.close();
  return buffer;
}

/** The shop's name is several times as large as the rest, and the table has ruled cells. */
const RECEIPT = `<b style="font: 900 64px sans-serif">Woolworths Metro</b>
          TAX INVOICE
<table border cellspacing="0" cellpadding="4" width="640" style="font: inherit">
  <tr><th>Item<th>Price<th>Amount
  <tr><td>FULL CREAM MILK 2L<td>$3.10<td>$3.10
  <tr><td>SOURDOUGH LOAF<td>$5.50<td>$5.50
  <tr><td>FREE RANGE EGGS 12PK<td>$6.20<td>$6.20
  <tr><td>TOTAL<td><td>$14.80
</table>
12/03/2026 14:05`;

journey('from a photo of a receipt to an expense that is split by its lines', async ({ person }) => {
  const { house, people } = await housemates('Ada', 'Ben');
  const [ada, ben] = people;
  const { page, signIn, open } = await person(ada);
  await signIn();
  const button = (name: string | RegExp) => page.getByRole('button', { name });

  await open('/scan-receipt');
  await page.getByText('The camera isn’t available. Choose a photo instead.').waitFor();
  const photo = { name: 'receipt.png', mimeType: 'image/png', buffer: await pictureOf(page, RECEIPT) };
  // The wait is begun before the press and awaited after it: begun later it could miss the
  // chooser, and awaited here it would never end.
  const chooser = page.waitForEvent('filechooser');
  await button('Choose from photos').click();
  await (await chooser).setFiles(photo);
  await button('Receipt attached. Filled in 6 details · tap to view').waitFor();

  await button(/^Split/).click();
  // On a small phone the people stand below what can be seen, until the sheet brings them up.
  await page.setViewportSize({ width: 360, height: 640 });
  await button(/^Everything else, shared by/).click();
  // Being in the document is not enough: the topmost element at the middle of Ben's box has to
  // belong to that box, so neither the edge of the screen nor a cover is in the way.
  await page.waitForFunction(() => {
    const box = document.querySelector('[role=checkbox][aria-label^=Ben]')?.getBoundingClientRect();
    const shown = box && document.elementFromPoint(box.x + box.width / 2, box.y + box.height / 2);
    return shown?.closest('[role=checkbox]')?.ariaLabel?.startsWith('Ben');
  });
  await button(/^Sourdough Loaf, shared/).click();
  await button(/^Ben/).click();
  await button(/^Sourdough Loaf, Ben/).waitFor();
  // It would lie over the lines that have taken its place.
  expect(await page.getByText('Whose is this?').count()).toBe(0);
  await button('Done').click();
  await button('Log $14.80').click();
  await page.waitForURL(/expense-receipt/);

  // single() fails unless there is exactly one row, so an expense logged twice would be noticed as
  // well.
  const { data: expense } = await ada.client
    .from('expenses')
    .select('*, expense_items(*), expense_splits(user_id, amount)')
    .eq('house_id', house)
    .single()
    .throwOnError();
  // The lines add up: 3.10 + 5.50 + 6.20 = 14.80. The printed 12/03/2026 is read with the day
  // first, as 12 March.
  expect(expense).toMatchObject({
    amount: 14.8,
    vendor: 'Woolworths Metro',
    category: 'groceries',
    expense_date: '2026-03-12',
    split_mode: 'custom',
    receipt_path: expect.stringContaining(house),
  });
  expect(expense.expense_items).toHaveLength(3);
  // Ben has the loaf to himself, 5.50, and half of the milk and eggs, 9.30 / 2 = 4.65, which makes
  // 10.15. Ada is left with 4.65.
  expect(expense.expense_splits).toContainEqual({ user_id: ben.id, amount: 10.15 });
});
