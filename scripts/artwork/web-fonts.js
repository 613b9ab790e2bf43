// The app's typeface as browsers want it: small files, and only the ones whose letters a page shows.
// node scripts/artwork/web-fonts.js writes public/fonts and names them in public/index.html.
const { createHash } = require('node:crypto');
const fs = require('node:fs');
const path = require('node:path');
const subsetFont = require('subset-font');

const root = path.join(__dirname, '../..');
const folder = path.join(root, 'public/fonts');
const page = path.join(root, 'public/index.html');

const FAMILIES = ['Inter_400Regular', 'Inter_500Medium', 'Inter_600SemiBold', 'Inter_700Bold'];

/** What nearly every page needs; names in other alphabets bring the second file. */
const EVERYDAY =
  'U+20-7E, U+A0-17F, U+2C6-2DD, U+2010-203A, U+2044, U+20A0-20BF, U+2122, U+2190-2193, U+2212, U+2215, U+2248, U+2260-2265';
const OTHERS = 'U+180-2C5, U+300-1FFF';

async function main() {
  fs.rmSync(folder, { recursive: true, force: true });
  fs.mkdirSync(folder, { recursive: true });
  const head = [];
  for (const family of FAMILIES) {
    const [typeface, weight] = family.split('_');
    const fonts = `node_modules/@expo-google-fonts/${typeface.toLowerCase()}`;
    const font = fs.readFileSync(path.join(root, fonts, weight, `${family}.ttf`));
    for (const range of [EVERYDAY, OTHERS]) {
      const data = await subsetFont(font, letters(range), { targetFormat: 'woff2' });
      const hash = createHash('md5').update(data).digest('hex');
      const file = `${family}${range === EVERYDAY ? '' : '-others'}.${hash}.woff2`;
      fs.writeFileSync(path.join(folder, file), data);
      if (range === EVERYDAY) {
        head.unshift(`<link rel="preload" href="/fonts/${file}" as="font" type="font/woff2" crossorigin />`);
      }
      head.push(
        // Each family is one weight, whatever a style asks for: the browser must not make it bolder still.
        `<style>@font-face { font-family: ${family}; font-weight: 1 1000; src: url(/fonts/${file}) format("woff2"); font-display: swap; unicode-range: ${range}; }</style>`,
      );
    }
  }
  const html = fs.readFileSync(page, 'utf8');
  const block = `<!-- fonts -->\n${head.map((line) => `    ${line}\n`).join('')}    <!-- /fonts -->`;
  fs.writeFileSync(
    page,
    html.replace(/<!-- fonts -->[\s\S]*<!-- \/fonts -->/, () => block),
  );
}

function letters(range) {
  return range
    .split(', ')
    .map((part) => part.slice(2).split('-'))
    .map(([from, to = from]) => [Number.parseInt(from, 16), Number.parseInt(to, 16)])
    .map(([from, to]) =>
      Array.from({ length: to - from + 1 }, (_, index) => String.fromCodePoint(from + index)).join(''),
    )
    .join('');
}

main();
