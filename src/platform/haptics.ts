import {
  ImpactFeedbackStyle,
  impactAsync,
  NotificationFeedbackType,
  notificationAsync,
  selectionAsync,
} from 'expo-haptics';

/** Something was chosen: a chip, a filter, a tab, a step back. */
export const hapticSelect = () => play(() => selectionAsync());

/** Something was switched or ticked. */
export const hapticToggle = () => play(() => impactAsync(ImpactFeedbackStyle.Light));

/** A gesture has gone far enough to act when it ends. */
export const hapticArm = () => play(() => impactAsync(ImpactFeedbackStyle.Rigid));

/** Another person was reminded. */
export const hapticNudge = () => play(() => notificationAsync(NotificationFeedbackType.Warning));

/** A step is done for good. */
export const hapticSlideCommit = () => play(() => impactAsync(ImpactFeedbackStyle.Medium));

/** Somebody is signed in, or a step of setting up is done. */
export const hapticSuccess = () => play(() => notificationAsync(NotificationFeedbackType.Success));

/** A stamp lands. */
export const hapticStamp = () => play(() => impactAsync(ImpactFeedbackStyle.Heavy));

/** Nobody waits for a buzz or learns that it failed. */
function play(feedback: () => Promise<void>): void {
  try {
    feedback().catch(() => {});
  } catch {
    // A phone may lack the module altogether.
  }
}
