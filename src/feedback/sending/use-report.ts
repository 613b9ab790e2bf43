/*
 * Holds the state of one feedback report and sends it. The form works from the default config
 * until the service's own arrives, and screenshots are shrunk and kept as base64 until the report
 * goes out. A successful send stores the receipt and empties message and screenshots; a failed one
 * keeps both, so the user can press send again. The flags adding and sending hold back a second
 * run of the slow steps.
 */
import { useEffect, useRef, useState } from 'react';
import type { TextInput } from 'react-native';
import { trailForSend } from '@/core/diagnostics/trail';
import {
  DEFAULT_CONFIG,
  type FeedbackReceipt,
  type FeedbackType,
  fetchRilvaConfig,
  messageProblem,
  sendFeedback,
} from '@/core/feedback-service/client';
import { userAgent } from '@/core/feedback-service/labels';
import { getReporterId } from '@/core/feedback-service/reporter-id';
import { useSession } from '@/core/session/session-provider';
import { appVersion, system } from '@/platform/device';
import { fitWithin } from '@/platform/fit-within';
import { encodeJpeg, pickImage } from '@/platform/images';
import { plainStore } from '@/platform/plain-store';
import { randomBytes } from '@/platform/random';
import { problemText } from './sending-rules';

export type Screenshot = { uri: string; base64: string };

/** Longer side of a screenshot, at most. */
const SHOT_PX = 1600;
const NOT_ADDED = 'Couldn’t add that screenshot. Try another one.';

/** A report being written, until the service has it. */
export function useReport() {
  const { session, profile } = useSession();
  const [config, setConfig] = useState(DEFAULT_CONFIG);
  const [type, setType] = useState<FeedbackType>('bug');
  const [message, setMessage] = useState('');
  const [shots, setShots] = useState<Screenshot[]>([]);
  const [wantsEmail, setWantsEmail] = useState(true);
  const [withTrail, setWithTrail] = useState(true);
  const [adding, setAdding] = useState(false);
  const [sending, setSending] = useState(false);
  /** After a first try with too few words the field says what it lacks. */
  const [checked, setChecked] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const [receipt, setReceipt] = useState<FeedbackReceipt | null>(null);
  const field = useRef<TextInput>(null);

  useEffect(() => {
    // Turned off on unmount, so a config that arrives late sets no state. A failed fetch is
    // swallowed and the default config stays in use.
    let shown = true;
    fetchRilvaConfig().then(
      (fetched) => shown && setConfig(fetched),
      () => {},
    );
    return () => {
      shown = false;
    };
  }, []);

  async function addShot(): Promise<void> {
    if (adding || shots.length >= config.maxImages) return;
    setError(null);
    try {
      const picked = await pickImage({ quality: 1 });
      if (!picked) return;
      setAdding(true);
      const base64 = await encodeJpeg(picked.uri, { resize: fitWithin(picked, SHOT_PX), quality: 0.85 });
      if (!base64) throw new Error('The encoder gave nothing.');
      // The limit is checked again on the list as it is now, because the one seen before the
      // awaits may be out of date.
      setShots((present) =>
        present.length < config.maxImages ? [...present, { uri: picked.uri, base64 }] : present,
      );
    } catch {
      setError(NOT_ADDED);
    } finally {
      setAdding(false);
    }
  }

  async function send(): Promise<void> {
    // A screenshot still being encoded blocks sending too, since the report would otherwise leave
    // without it.
    if (sending || adding) return;
    if (messageProblem(message)) {
      setChecked(true);
      requestAnimationFrame(() => field.current?.focus());
      return;
    }
    setSending(true);
    setError(null);
    try {
      // Signed out, user is null and notify undefined. Signed in, notify is true only if the
      // config asks for email and the user left that switch on.
      const sent = await sendFeedback({
        type,
        message,
        user: session && {
          id: session.user.id,
          email: session.user.email ?? null,
          name: profile?.name ?? null,
        },
        notify: session ? config.askEmail && wantsEmail : undefined,
        images: config.screenshots ? shots.map(({ base64 }) => base64) : undefined,
        userAgent: userAgent(appVersion, system.name, system.version),
        reporterId: await getReporterId(plainStore, randomBytes),
        trail: withTrail ? trailForSend() : undefined,
      });
      setReceipt(sent);
      setMessage('');
      setShots([]);
    } catch (failure) {
      setError(problemText(failure));
    } finally {
      setSending(false);
    }
  }

  return {
    config,
    account: session && { email: session.user.email || null },
    type,
    setType,
    message,
    setMessage,
    problem: checked ? messageProblem(message) : null,
    field,
    shots,
    addShot,
    // Compares by identity, so of a picture added twice only the chosen copy goes.
    removeShot: (shot: Screenshot) => setShots((present) => present.filter((other) => other !== shot)),
    adding,
    wantsEmail,
    setWantsEmail,
    withTrail,
    setWithTrail,
    error,
    sending,
    send,
    receipt,
    // Clearing the receipt is enough: a successful send has already emptied message and
    // screenshots, while the type and the two switches keep their last choice.
    sendAnother: () => setReceipt(null),
  };
}

export type Report = ReturnType<typeof useReport>;
