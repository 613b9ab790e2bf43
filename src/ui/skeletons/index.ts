/** What stands on a screen while its first data is on the way, shaped like the content to come. */
export { Skeleton, SkeletonCircle, SkeletonLine } from '../states/skeleton';
export { SkeletonChat } from './chat';
export { SkeletonChecklist, SkeletonFeed, SkeletonGroup, SkeletonRows } from './lists';
export { SkeletonCard, SkeletonHero, SkeletonInbox, SkeletonText } from './pages';
export { SkeletonTextLine } from './text-line';
