import type { ConfirmContext, ConfirmId } from '@/ui/confirm';

/** A question on its way to the sheet of a screen. */
export type ConfirmRequest = {
  id: ConfirmId;
  ctx: ConfirmContext;
  /** The step itself: the question stays open while it runs and when it throws. */
  run?: () => Promise<unknown>;
  /** A second way out, on the dismiss button. */
  alt?: { label?: string; onPress: () => void };
  resolve: (yes: boolean) => void;
};

/** What a screen offers to those who ask on it. */
export type ConfirmHost = { open: (request: ConfirmRequest) => void };

/** All screens that can ask; the one last opened or focused stands at the end. */
let hosts: { host: ConfirmHost; focused: boolean }[] = [];

export function noteHost(host: ConfirmHost, focused: boolean): void {
  const known = hosts.some((entry) => entry.host === host);
  if (known && !focused) {
    hosts = hosts.map((entry) => (entry.host === host ? { host, focused } : entry));
    return;
  }
  dropHost(host);
  hosts.push({ host, focused });
}

export function dropHost(host: ConfirmHost): void {
  hosts = hosts.filter((entry) => entry.host !== host);
}

/** The screen in front of the user. */
export function frontHost(): ConfirmHost | undefined {
  return (hosts.findLast(({ focused }) => focused) ?? hosts.at(-1))?.host;
}
