import type { ReactNode } from 'react';
import type { AlertButton, AlertOptions } from 'react-native';
import { isRefusal, problemWords } from '@/core/problems';
import { whenSessionEnds } from '@/core/session/session-end';
import { openAppSettings } from '@/platform/app-settings';
import { createSignal } from '@/platform/signal';
import type { GhostKind } from '@/ui/states/ghost';

type Access = 'camera' | 'photos';

type Base = { id: number; title: string; message?: string; buttons: readonly AlertButton[] };
/** The sketch above the title; `details` are technical and show only on request. */
type Sketched = { ghost?: GhostKind; details?: string };

export type AppAlert = Base &
  (
    | { kind: 'plain'; options?: AlertOptions }
    | ({ kind: 'problem' } & Sketched)
    | ({ kind: 'headsUp'; content?: ReactNode } & Sketched)
    | { kind: 'permission'; access: Access }
  );

type Draft<Alert = AppAlert> = Alert extends AppAlert ? Omit<Alert, 'id'> : never;

let lastId = 0;
let current: AppAlert | null = null;
let waiting: AppAlert[] = [];
/** While nobody is signed in, what fails belongs to a session that has ended. */
let signedOut = false;
const changed = createSignal<[AppAlert | null]>();

export const getAppAlert = (): AppAlert | null => current;

/** The listener hears of the current alert at once. */
export function subscribeAppAlert(listener: (alert: AppAlert | null) => void): () => void {
  const stop = changed.listen(listener);
  listener(current);
  return stop;
}

function makeCurrent(alert: AppAlert | null): void {
  current = alert;
  changed.raise(alert);
}

whenSessionEnds(() => {
  signedOut = true;
  waiting = [];
  if (current) makeCurrent(null);
});

/** Somebody is signed in: what fails is theirs. */
export function allowProblems(): void {
  signedOut = false;
}

/** Alerts show one at a time, in the order in which they were made. */
function enqueue(draft: Draft): void {
  lastId += 1;
  const alert: AppAlert = { ...draft, id: lastId };
  if (current) waiting.push(alert);
  else makeCurrent(alert);
}

/** Ends the current alert; any other id is an old one and changes nothing. */
export function finishAppAlert(id: number, button?: AlertButton, dismissed = false): void {
  if (current?.id !== id) return;
  const finished = current;
  makeCurrent(waiting.shift() ?? null);
  if (dismissed && finished.kind === 'plain') finished.options?.onDismiss?.();
  button?.onPress?.();
}

/** Stands in for the system's own alert call. */
export function enqueueAppAlert(
  title: string,
  message?: string,
  buttons?: readonly AlertButton[],
  options?: AlertOptions,
): void {
  enqueue({ kind: 'plain', title, message, buttons: buttons?.length ? buttons : [{ text: 'OK' }], options });
}

/** Tells the user that something failed; after a refusal trying again can't help, and is not offered. */
export function showProblem({
  title,
  ghost,
  retry,
  onDone,
  evenSignedOut = false,
  ...words
}: {
  title: string;
  message?: string;
  /** The caller's own wording of the failure. */
  plain?: string | null;
  error?: unknown;
  ghost?: GhostKind;
  nothingChanged?: boolean | string;
  retry?: () => void;
  /** Runs once the alert has closed, unless for another try. */
  onDone?: () => void;
  /** For what fails before there is a session. */
  evenSignedOut?: boolean;
}): void {
  if (signedOut && !evenSignedOut) return;
  const { message, details } = problemWords(words);
  enqueue({
    kind: 'problem',
    title,
    message,
    details: details ?? undefined,
    ghost,
    buttons:
      retry && !isRefusal(words.error)
        ? [
            { text: 'Try again', onPress: retry },
            { text: 'Not now', style: 'cancel', onPress: onDone },
          ]
        : [{ text: 'OK', onPress: onDone }],
  });
}

/** Explains why something can't be done, and may lead to where it can. */
export function showHeadsUp({
  open,
  ...alert
}: {
  title: string;
  message?: string;
  /** Drawn in the sketch card: a face, a name. */
  content?: ReactNode;
  ghost?: GhostKind;
  details?: string;
  open?: { label: string; onPress: () => void };
}): void {
  enqueue({
    ...alert,
    kind: 'headsUp',
    buttons: open
      ? [
          { text: open.label, onPress: open.onPress },
          { text: 'OK', style: 'cancel' },
        ]
      : [{ text: 'OK' }],
  });
}

/** Sends the user to the phone's settings for a permission; the purpose ends the sentence "… in Settings to". */
export function askPermission(access: Access, purpose: string): void {
  const [title, name] =
    access === 'camera' ? ['Let Hovi use your camera', 'Camera'] : ['Let Hovi see your photos', 'Photos'];
  enqueue({
    kind: 'permission',
    access,
    title,
    message: `Turn on ${name} for Hovi in Settings to ${purpose}.`,
    buttons: [
      ...(openAppSettings ? [{ text: 'Open Settings', onPress: openAppSettings }] : []),
      { text: 'Not now', style: 'cancel' },
    ],
  });
}
