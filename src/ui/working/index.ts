/** Decorations that say that something is being worked out or read. */
export { BorderBeam } from './border-beam';
export { BRACKET, BRACKET_STROKE, bracketPath, type Corner } from './scan-brackets';
export { BAND_SHARE, ScanSweep, SWEEP_EASE, SWEEP_MS } from './scan-sweep';
export { ThinkingOrb } from './thinking-orb';
