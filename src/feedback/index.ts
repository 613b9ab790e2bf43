/** What the inbox and the announcements take from the support chats, and the settings' rows for the staff. */
export { fetchThreads } from './chat/chat-data';
export { CHAT_COPY, CHAT_KINDS, dayLabel, withChats } from './chat/chat-words';
export { HqAnnouncementsRow, HqSupportRow } from './hq/hq-rows';
