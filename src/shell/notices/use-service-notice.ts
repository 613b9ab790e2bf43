import { useCallback, useEffect, useRef, useState } from 'react';
import { supabase } from '@/core/backend/client';
import { onComingBack } from '@/platform/app-front';
import { recallList, remember } from '@/platform/plain-store';
import { afterInteractions } from '@/ui/base/after-interactions';
import {
  currentNotice,
  nextNoticeChange,
  normalizeNotice,
  type ServiceNotice,
  withDismissed,
} from './notice-rules';

const NOTICES_KEY = 'hovi:service-notices:v1';
const DISMISSED_KEY = 'hovi:service-notices:dismissed:v1';
const MOST_NOTICES = 10;
const FETCH_GAP_MS = 60_000;
const FIRST_FETCH_DELAY_MS = 750;
/** Past the moment of a change, so that the clock has surely reached it. */
const CLOCK_MARGIN_MS = 250;
const LONGEST_TIMER_MS = 2_147_483_647;

async function fetchNotices(): Promise<ServiceNotice[]> {
  const now = new Date().toISOString();
  const { data } = await supabase
    .from('service_notices')
    .select('id, title, message, tone, link_url, link_label, starts_at, ends_at, dismissible, created_at')
    .eq('active', true)
    .lte('starts_at', now)
    .or(`ends_at.is.null,ends_at.gt.${now}`)
    .order('starts_at', { ascending: false })
    .limit(MOST_NOTICES)
    .throwOnError();
  return notNull(data.map(normalizeNotice));
}

const notNull = (notices: (ServiceNotice | null)[]) => notices.filter((notice) => notice !== null);

/** The notice to show now, if any. Each change of the trigger asks for newer ones, though not more than once a minute. */
export function useServiceNotice(trigger: string): {
  notice: ServiceNotice | null;
  dismiss: (id: string) => void;
} {
  const [notices, setNotices] = useState<ServiceNotice[]>([]);
  const [dismissed, setDismissed] = useState<string[]>([]);
  const [now, setNow] = useState(Date.now);
  const fetching = useRef({ busy: false, startedAt: 0 });

  const refresh = useCallback(async (force: boolean) => {
    setNow(Date.now());
    const state = fetching.current;
    if (state.busy || (!force && Date.now() - state.startedAt < FETCH_GAP_MS)) return;
    state.busy = true;
    state.startedAt = Date.now();
    try {
      const fetched = await fetchNotices();
      setNotices(fetched);
      setNow(Date.now());
      void remember(NOTICES_KEY, JSON.stringify(fetched));
    } catch {
      // The notices at hand stay.
    }
    state.busy = false;
  }, []);

  useEffect(() => {
    let gone = false;
    void Promise.all([recallList(NOTICES_KEY), recallList<string>(DISMISSED_KEY)]).then(([cached, ids]) => {
      if (gone) return;
      // What has been fetched or dismissed in the meantime is newer.
      setNotices((held) => (held.length ? held : notNull((cached ?? []).map(normalizeNotice))));
      setDismissed((held) => [...new Set([...(ids ?? []), ...held])]);
    });
    return () => {
      gone = true;
    };
  }, []);

  const started = useRef(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the trigger is there to run this
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    const ask = () => {
      started.current = true;
      void refresh(false);
    };
    if (started.current) {
      timer = setTimeout(ask, 0);
      return () => clearTimeout(timer);
    }
    const idle = afterInteractions(() => {
      timer = setTimeout(ask, FIRST_FETCH_DELAY_MS);
    });
    return () => {
      idle.cancel();
      clearTimeout(timer);
    };
  }, [trigger, refresh]);

  useEffect(() => onComingBack(() => void refresh(true)), [refresh]);

  useEffect(() => {
    const next = nextNoticeChange(notices, now);
    if (next === null) return;
    const wait = Math.min(next - now + CLOCK_MARGIN_MS, LONGEST_TIMER_MS);
    const timer = setTimeout(() => setNow(Date.now()), wait);
    return () => clearTimeout(timer);
  }, [notices, now]);

  const dismiss = (id: string) => {
    setDismissed((ids) => withDismissed(ids, id));
    void storeDismissed(id);
  };
  return { notice: currentNotice(notices, now, dismissed), dismiss };
}

/** Adds to what is stored, which may not have been read yet when the first notice is dismissed. */
async function storeDismissed(id: string): Promise<void> {
  const stored = (await recallList<string>(DISMISSED_KEY)) ?? [];
  await remember(DISMISSED_KEY, JSON.stringify(withDismissed(stored, id)));
}
