import { createContext, type ReactNode, useContext, useMemo } from 'react';
import { type FlowEffects, type FlowMode, flowEffects } from './effects';
import { LIVE_EFFECTS } from './live-effects';

type Flow = {
  mode: FlowMode;
  effects: FlowEffects;
  /** Leaves the flow; only a replay can be left. */
  close?: () => void;
};

const FlowContext = createContext<Flow>({ mode: 'live', effects: LIVE_EFFECTS });

/** How the first-run screens around the caller run, and what they may write with. */
export const useFlow = () => useContext(FlowContext);

type FlowModeProviderProps = Pick<Flow, 'mode' | 'close'> & { children: ReactNode };

export function FlowModeProvider({ mode, close, children }: FlowModeProviderProps) {
  const flow = useMemo(() => ({ mode, effects: flowEffects(mode, LIVE_EFFECTS), close }), [mode, close]);
  return <FlowContext value={flow}>{children}</FlowContext>;
}
