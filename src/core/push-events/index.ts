/**
 * What people are told, and where a notification leads: the vocabulary that the app and the backend's functions share.
 * Both run these very files, so they import only each other, with the ending that the functions need. The app takes
 * `events` and `words` by themselves, and so carries none of the renderers.
 */
export * from './events.ts';
export * from './expenses.ts';
export * from './friends.ts';
export * from './groups.ts';
export type { RenderedPush } from './notification.ts';
export * from './settling-up.ts';
export * from './words.ts';
