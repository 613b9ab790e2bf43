import type { Answer } from '../http';

/** Markup that is safe to put into a page as it stands. */
export class Html {
  constructor(readonly text: string) {}
}

const ESCAPES: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
};
const escapeText = (text: string) => text.replace(/[&<>"']/g, (character) => ESCAPES[character]!);

type Part = Html | string | number | null | undefined | false | Part[];

const render = (part: Part): string => {
  if (part instanceof Html) return part.text;
  if (Array.isArray(part)) return part.map(render).join('');
  return part === null || part === undefined || part === false ? '' : escapeText(String(part));
};

/** A template whose values are escaped, unless they are markup themselves. */
export const html = (texts: TemplateStringsArray, ...parts: Part[]) =>
  new Html(texts.map((text, index) => text + (index < parts.length ? render(parts[index]) : '')).join(''));

const STYLE = `
  * { box-sizing: border-box }
  body { margin: 0; background: #f7f7f8; color: #161718; font: 16px/1.45 Inter, system-ui, sans-serif }
  main { max-width: 440px; min-height: 100vh; margin: 0 auto; padding: 40px 20px 32px }
  h1 { font-size: 26px; line-height: 1.2; letter-spacing: -0.02em; margin: 0 0 6px }
  h2 { font-size: 17px; margin: 32px 0 12px }
  p { margin: 0 }
  .quiet { color: #62666d }
  .small { font-size: 14px }
  .mark { width: 44px; height: 44px; border-radius: 14px; background: #f29f05; color: #161718; display: grid;
    place-items: center; font-size: 24px; font-weight: 700; margin-bottom: 20px }
  .card { background: #fff; border: 1px solid #e6e7ea; border-radius: 18px; overflow: hidden; margin-top: 20px }
  .card.padded { padding: 18px }
  .person { display: flex; align-items: center; gap: 14px; width: 100%; padding: 13px 16px; border: 0; background: none;
    font: inherit; color: inherit; text-align: left; cursor: pointer }
  form + form .person { border-top: 1px solid #eff0f2 }
  .person:hover { background: #fff8eb }
  .person b { display: block; font-weight: 600 }
  .person span span { display: block; overflow-wrap: anywhere }
  .person img { flex: none; border-radius: 50% }
  label { display: block; font-size: 14px; font-weight: 600; margin-bottom: 14px }
  input { display: block; width: 100%; margin-top: 6px; padding: 12px 14px; border: 1px solid #c9ccd1;
    border-radius: 12px; font: inherit; font-weight: 400; color: inherit; background: #fff }
  .go { width: 100%; padding: 14px; border: 0; border-radius: 14px; background: #f29f05; color: #161718;
    font: inherit; font-weight: 600; cursor: pointer }
  a { color: inherit }
  .back { display: inline-block; margin-top: 24px; padding: 8px 0 }
  :focus-visible { outline: 3px solid #161718; outline-offset: 2px }
  .person:focus-visible { outline-offset: -3px }
  .problem { color: #b3261e; margin-bottom: 14px }
  pre { white-space: pre-wrap; overflow-wrap: anywhere; font: inherit; margin: 12px 0 0 }
  iframe { width: 100%; height: 300px; border: 0; margin-top: 12px }
`;

export function page(title: string, content: Html, status = 200): Answer {
  const whole = html`<!doctype html>
<html lang="en">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${title}</title>
<style>${new Html(STYLE)}</style>
</head>
<body><main>${content}</main></body>
</html>`;
  return {
    status,
    headers: { 'content-type': 'text/html; charset=utf-8', 'cache-control': 'no-store' },
    body: whole.text,
  };
}
