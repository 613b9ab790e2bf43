/** What every chat is drawn with. */
export { ChatBubble } from './chat-bubble';
export { type AttachedPhoto, ChatComposer } from './chat-composer';
export { DayStamp } from './day-stamp';
export { useNoDoneBar } from './no-done-bar';
export { ThreadHeader } from './thread-header';
export { useComposerDock } from './use-composer-dock';
