/** What every chat is drawn with. */
export { backToField, cursorIn, keepInSight } from './back-to-field';
export { ChatBubble } from './chat-bubble';
export { type AttachedPhoto, ChatComposer } from './chat-composer';
export { DayStamp } from './day-stamp';
export { MessageScroll } from './message-scroll';
export { useNoDoneBar } from './no-done-bar';
export { ThreadHeader } from './thread-header';
export { useComposerDock } from './use-composer-dock';
