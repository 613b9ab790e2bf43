export { browserCommit } from './browser-commit';
export { SlideCommit } from './slide-commit';
export { useCommit } from './use-commit';
