import { Dimensions } from 'react-native';

// In a wide window the app stands in a column as wide as a large phone.
const WIDEST = 480;

const style = document.createElement('style');
// The transform holds sheets and dialogs, which are fixed to the window, inside the column too.
style.textContent = `
  @media (min-width: ${WIDEST + 1}px) {
    html { background: #E4E4E8; }
    body { width: ${WIDEST}px; margin: 0 auto; transform: translate(0); }
  }
`;
document.head.append(style);

/** Screens measure the window to lay themselves out. The record is shared by all who ask. */
function narrow({ window: size }: { window: { width: number } }): void {
  size.width = Math.min(size.width, WIDEST);
}
narrow({ window: Dimensions.get('window') });
// As the first listener it has done its work before the others hear of a change.
Dimensions.addEventListener('change', narrow);
