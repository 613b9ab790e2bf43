import { colors, space } from './tokens';

/** What the stack hides behind the screen in front. */
const COVERED = '[aria-hidden="true"][style*="display: none"]:has([data-screen])';

/** The sheet library's own mark; other dialogs may draw beyond themselves. */
const SHEET = '[role="dialog"][style*="--snap-point-height"]';

// What the style props can't say in a browser. The rules weigh nothing, so that any component may have its own.
const style = document.createElement('style');
style.textContent = `
  /* A dark ring between two light ones: it shows on any ground, and around whatever has the ground's colour. */
  :where(:focus-visible) {
    outline: 2px solid ${colors.text}; outline-offset: 2px; box-shadow: 0 0 0 5px ${colors.onInk};
  }
  :where(input, textarea, [role=dialog]):focus { outline: none; box-shadow: none; }
  /* A sheet reaches below the window, and what gets the focus there would scroll all of it up for good. */
  ${SHEET}, :has(> ${SHEET}) { overflow: clip !important; }
  /* It keeps its size. Without one, all that measures itself would be drawn anew, and again on the way back. */
  ${COVERED} { display: flex !important; visibility: hidden; content-visibility: hidden; }
  :where(input) { text-overflow: ellipsis; }
  /* No word stands alone on a last line, but while one writes, words stay where they are. */
  :where(body) { text-wrap: pretty; }
  :where(textarea) { field-sizing: content; resize: none; text-wrap-style: auto; scroll-margin: ${space[4]}px; }
  /* In colours of the user's own no ground shows: lines tell what is chosen and where a switch stands. */
  @media (forced-colors: active) {
    :is([aria-pressed=true], [aria-selected=true], [role=radio][aria-checked=true])::after,
    [role=switch]::after, [role=switch] > :first-child::after {
      content: ''; position: absolute; inset: 0; border: 2px solid; border-radius: inherit;
    }
    svg[viewBox='0 0 24 24'] [stroke]:not([stroke=none]) { stroke: CanvasText; }
  }
`;
document.head.prepend(style);
