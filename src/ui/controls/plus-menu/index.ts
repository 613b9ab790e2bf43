export type { PlusMenuOption } from './choice';
export { GooeyPlusMenu, MENU_VEIL } from './gooey-plus-menu';
