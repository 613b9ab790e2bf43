import { createContext, useCallback, useContext } from 'react';
import { type ConfirmContext, type ConfirmId, specOf } from '@/ui/confirm';
import { type ConfirmHost, type ConfirmRequest, frontHost } from './hosts';
import { openTypedConfirm } from './typed-request';

type ConfirmOptions = Pick<ConfirmRequest, 'run' | 'alt'>;

/** Answers whether the user said yes; with a step to run, only once that has succeeded. */
export type Confirm = (id: ConfirmId, ctx?: ConfirmContext, options?: ConfirmOptions) => Promise<boolean>;

export const HostContext = createContext<ConfirmHost | null>(null);

/** Asks on the screen that it is used in. */
export function useConfirm(): Confirm {
  const host = useContext(HostContext);
  return useCallback((id, ctx, options) => ask(host, id, ctx, options), [host]);
}

/** Asks from outside of any screen, on the one in front. */
export const requestConfirm: Confirm = (id, ctx, options) => ask(null, id, ctx, options);

async function ask(
  ownHost: ConfirmHost | null,
  id: ConfirmId,
  ctx: ConfirmContext = {},
  { run, alt }: ConfirmOptions = {},
): Promise<boolean> {
  switch (specOf(id).tier) {
    case 'undo':
      await run?.();
      return true;
    case 'typed':
      return openTypedConfirm(id, ctx, run);
    case 'sheet': {
      const host = ownHost ?? frontHost();
      if (!host) return false;
      return new Promise((resolve) => host.open({ id, ctx, run, alt, resolve }));
    }
  }
}
