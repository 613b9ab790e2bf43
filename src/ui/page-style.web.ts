import { colors } from './tokens';

// What the style props can't say in a browser. The rules weigh nothing, so that any component may have its own.
const style = document.createElement('style');
style.textContent = `
  :where(:focus-visible) { outline: 2px solid ${colors.text}; outline-offset: 2px; }
  :where(input, textarea):focus { outline: none; }
  :where(textarea) { field-sizing: content; resize: none; }
`;
document.head.prepend(style);
