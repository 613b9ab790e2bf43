import { readFileSync } from 'node:fs';
import type { AxeResults, RunOptions } from 'axe-core';
import type { Page } from 'playwright-core';
import { isComplete } from './at-rest';
import { otherwiseOnPhones } from './phone-layout';

/** What breaks the accessibility rules for contrast and names, or those given besides, or differs on a phone. */
export async function faultsOn(page: Page, rules: RunOptions['rules'] = {}): Promise<string[]> {
  // Entrances are over and photos have come, so that nothing is judged half faded in.
  await page.evaluate(() => document.fonts.ready);
  await isComplete(page);
  await page.evaluate(readFileSync(require.resolve('axe-core/axe.min.js'), 'utf8'));
  const { violations } = await page.evaluate(
    (options) =>
      (window as unknown as { axe: { run(options: RunOptions): Promise<AxeResults> } }).axe.run(options),
    { runOnly: ['wcag2a', 'wcag2aa', 'wcag21aa', 'wcag22aa'], rules },
  );
  return violations
    .flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id} in ${html.slice(0, 160)}`))
    .concat(await otherwiseOnPhones(page));
}
