/** Decorations that say that something is being worked out or read. */
export { BorderBeam } from './border-beam';
export { BRACKET_STROKE, bracketPath } from './scan-brackets';
export { ScanSweep, SWEEP_EASE, SWEEP_MS } from './scan-sweep';
export { ThinkingOrb } from './thinking-orb';
