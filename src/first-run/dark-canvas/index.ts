/** What the screens over the dark photo are drawn with. */
export { GlassButton, PrimaryButton, QuietLink } from './buttons';
export { FlowBackdrop, Rise, useHeadlineVariant } from './canvas';
export { GlassCard, GlassField, GlassSwitch, GlassSwitchRow } from './glass';
export * from './tokens';
export { FlowProgress, FlowTopBar, useStepPosition } from './top-bar';
