export type { PlusMenuOption } from './choice';
export { GooeyPlusMenu } from './gooey-plus-menu';
