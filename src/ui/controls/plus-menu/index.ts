export { GooeyPlusMenu, MENU_VEIL } from './gooey-plus-menu';
export { useAnyMenuOpen } from './menu-open';
