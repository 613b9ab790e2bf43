import type * as phone from './assisted';

let assisted = false;
// Browsers don't tell of screen readers, but these press without a pointer, just as keyboards do.
window.addEventListener(
  'click',
  ({ isTrusted, detail }) => {
    if (isTrusted) assisted = detail === 0;
  },
  true,
);

export const isAssisted: typeof phone.isAssisted = () => assisted;
