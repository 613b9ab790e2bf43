import type * as phone from './web-link';

// A real link: it opens in a new tab, by keyboard too.
export const webLink: typeof phone.webLink = (address) =>
  ({ href: address, hrefAttrs: { target: 'blank', rel: 'noopener noreferrer' } }) as object;
