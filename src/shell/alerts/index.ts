/** Messages that need an answer. Passing ones are toasts; questions before a step are confirmations. */
export { askPermission, showHeadsUp, showProblem } from './alert-store';
