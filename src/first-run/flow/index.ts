/** The rules of the first run, and the one table of what it writes. */
export { type AttemptResult, attempt } from './attempt';
export * from './choices';
export { type FlowEffects, PREVIEW_HOUSE_ID } from './effects';
export { FlowModeProvider, useFlow } from './flow-mode';
export * from './pages';
export * from './profile-fields';
export { usePushAskHold } from './push-ask-hold';
export type { PushPermissionState } from './push-permission';
export * from './seats';
export * from './steps';
export { useFinish } from './use-finish';
