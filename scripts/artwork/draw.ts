// Draws the app's pictures anew: npx tsx scripts/artwork/draw.ts [part of a file's name]
import { mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import type { Page } from 'playwright-core';
import { openBrowser } from '../../e2e/browser';
import { BALANCE_CARDS } from './balance-cards';
import { CITY } from './city';
import { DUSK } from './dusk';
import { FACES } from './faces';
import { RAIN } from './rain';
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
    ...RAIN,
  ]) {
    // Matches anywhere in the path, folder included, and an empty wanted lets every file through.
    // The test comes before draw(), so a skipped picture is not even built.
    if (!file.includes(wanted)) continue;
    // The viewport has the picture's own size and the style below takes away the page's margin, so
    // the screenshot is the picture from edge to edge.
    const page = await browser.newPage({ viewport: { width, height } });
    await page.setContent(`<style>body { margin: 0 } svg { display: block }</style>${draw()}`);
    const target = path.join(ASSETS, file);
    mkdirSync(path.dirname(target), { recursive: true });
    if (file.endsWith('.webp')) writeFileSync(target, await webp(page));
    else await page.screenshot({ path: target, type: 'jpeg', quality: 80 });
    await page.close();
    console.log(`Drew ${path.relative(process.cwd(), target)}`);
  }
  await browser.close();
}

/** The browser's own screenshots know no WebP; its canvas does. */
async function webp(page: Page): Promise<Buffer> {
  const shot = `data:image/png;base64,${(await page.screenshot()).toString('base64')}`;
  // The function runs inside the page and sees none of this script's variables, so the shot goes
  // in as an argument and the result comes back as a string.
  const picture = await page.evaluate(async (source) => {
    const image = new Image();
    image.src = source;
    await image.decode();
    const canvas = document.createElement('canvas');
    canvas.width = image.width;
    canvas.height = image.height;
    canvas.getContext('2d')?.drawImage(image, 0, 0);
    return canvas.toDataURL('image/webp', 0.82);
  }, shot);
  // Cuts off the data URL's head; base64 itself holds no comma.
  return Buffer.from(picture.split(',')[1] ?? '', 'base64');
}

void draw(process.argv[2] ?? '');
