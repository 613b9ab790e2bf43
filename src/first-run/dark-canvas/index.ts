/** What the screens over the dark photo are drawn with. */
export { PrimaryButton, QuietLink } from './buttons';
export { FlowBackdrop, Rise, useHeadlineVariant } from './canvas';
export { GlassCard, GlassField, GlassSwitch, GlassSwitchRow } from './glass';
export * from './tokens';
export { FlowTopBar } from './top-bar';
