import { EVENT_SHAPE, type NotifyEvent, type Scope } from './events.ts';
import { clampBody, clampTitle } from './words.ts';

/** What an event says to some people. A renderer gets what is known of the event and who caused it. */
export type RenderedPush = {
  kind: string;
  scope: Scope;
  title: string;
  body: string;
  path: string | null;
  recipients: string[];
  /** Who it shows, where that is not who caused the event. */
  actorId?: string;
};

export type Id = string | null | undefined;
export type Currency = { currency?: string | null };

export function notification(
  event: NotifyEvent,
  actor: Id,
  title: string,
  body: string,
  path: string | null,
  candidates: Id[],
): RenderedPush {
  const recipients = [...new Set(candidates)].filter((id): id is string => !!id && id !== actor);
  return { ...EVENT_SHAPE[event], title: clampTitle(title), body: clampBody(body), path, recipients };
}

export const reachesSomebody = ({ recipients }: RenderedPush) => recipients.length > 0;
