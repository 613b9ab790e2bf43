/** Splitting bills with friends. */
export { type FriendSplitInput, friendSplit } from './engine/friend-split';
export { plainLine } from './engine/split-lines';
export { markSplitsIntroSeen, noteSplitsIntroAsked } from './splits-intro';
