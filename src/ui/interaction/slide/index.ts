export { SlideCommit } from './slide-commit';
