export { GooeyPlusMenu, MENU_VEIL } from './gooey-plus-menu';
