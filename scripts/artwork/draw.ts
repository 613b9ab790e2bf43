// Draws the app's pictures anew: npx tsx scripts/artwork/draw.ts [part of a file's name]
import { mkdirSync } from 'node:fs';
import path from 'node:path';
import { openBrowser } from '../../e2e/browser';
import { BALANCE_CARDS } from './balance-cards';
import { CITY } from './city';
import { DUSK } from './dusk';
import { FACES } from './faces';
import { RECEIPTS } from './receipt';
import { TABLES } from './table';

const ASSETS = path.join(__dirname, '../../assets');

async function draw(wanted: string): Promise<void> {
  const browser = await openBrowser();
  for (const { file, width, height, draw } of [
    ...BALANCE_CARDS,
    ...TABLES,
    ...CITY,
    ...DUSK,
    ...FACES,
    ...RECEIPTS,
  ]) {
    if (!file.includes(wanted)) continue;
    const page = await browser.newPage({ viewport: { width, height } });
    await page.setContent(`<style>body { margin: 0 } svg { display: block }</style>${draw()}`);
    const target = path.join(ASSETS, file);
    mkdirSync(path.dirname(target), { recursive: true });
    await page.screenshot({ path: target, type: 'jpeg', quality: 80 });
    await page.close();
    console.log(`Drew ${path.relative(process.cwd(), target)}`);
  }
  await browser.close();
}

void draw(process.argv[2] ?? '');
