import { colors } from './tokens';

/** The sheet library's own mark; other dialogs may draw beyond themselves. */
const SHEET = '[role="dialog"][style*="--snap-point-height"]';

// What the style props can't say in a browser. The rules weigh nothing, so that any component may have its own.
const style = document.createElement('style');
style.textContent = `
  /* A dark ring and a light one inside it: one of them shows on any ground. */
  :where(:focus-visible) {
    outline: 2px solid ${colors.text}; outline-offset: 2px; box-shadow: 0 0 0 2px ${colors.onInk};
  }
  :where(input, textarea):focus { outline: none; box-shadow: none; }
  /* A sheet reaches below the window, and what gets the focus there would scroll all of it up for good. */
  ${SHEET}, :has(> ${SHEET}) { overflow: clip !important; }
  :where(input) { text-overflow: ellipsis; }
  /* No word stands alone on a last line, but while one writes, words stay where they are. */
  :where(body) { text-wrap: pretty; }
  :where(textarea) { field-sizing: content; resize: none; text-wrap-style: auto; }
`;
document.head.prepend(style);
