import { base64Of } from './base64-of';
import type * as phone from './capture-card';

/** A browser has no files: the address holds the picture itself. */
export const captureCard: typeof phone.captureCard = async (view) => {
  try {
    // The drawing engine is large, and most people never need it.
    const { default: drawn } = await import('html2canvas');
    const canvas = await drawn(view.current as unknown as HTMLElement, {
      useCORS: true,
      logging: false,
      onclone: (_page, card) => makeDrawable(card),
    });
    return canvas.toDataURL('image/png');
  } catch {
    return null;
  }
};

/** Changes the copy of the card that the engine draws from, so that the picture comes out as the card looks. */
async function makeDrawable(card: HTMLElement): Promise<void> {
  // The engine cuts long lines, but leaves out the dots.
  for (const line of card.querySelectorAll<HTMLElement>('[dir=auto]')) {
    for (let text = line.textContent; line.scrollWidth > line.clientWidth && text; text = text.slice(0, -1)) {
      line.textContent = `${text.slice(0, -1)}…`;
    }
  }
  // Nor does it draw figures of equal width, and would put what follows them in the wrong place.
  const figures = document.createElement('style');
  figures.textContent = '* { font-variant: normal !important; }';
  card.ownerDocument.head.append(figures);
  const drawings = [...card.querySelectorAll('svg')].filter((drawing) => drawing.querySelector('text'));
  if (!drawings.length) return;
  // A drawing becomes a picture of its own, which knows no typefaces but those that it brings along.
  const faces = document.createElementNS('http://www.w3.org/2000/svg', 'style');
  faces.textContent = (await Promise.all(pageFaces().map(withFile))).join('\n');
  for (const drawing of drawings) drawing.prepend(faces.cloneNode(true));
}

const pageFaces = () =>
  [...document.styleSheets].flatMap(({ cssRules }) =>
    [...cssRules].filter((rule) => rule instanceof CSSFontFaceRule),
  );

/** The rule with its file inside. */
async function withFile({ cssText }: CSSFontFaceRule): Promise<string> {
  const [reference, address] = /url\("?([^")]+)"?\)/.exec(cssText) ?? [];
  if (!reference || !address) return '';
  const file = await (await fetch(address)).blob();
  return cssText.replace(reference, `url(data:font/woff2;base64,${await base64Of(file)})`);
}
