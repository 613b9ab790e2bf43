import { fetchRilvaConfig, RILVA_SITE_KEY } from '@/core/feedback-service/client';
import { defaultTrail, type RilvaTrail } from './trail';

const FLUSH_EVERY_MS = 5000;
const ASK_AGAIN_MS = 60_000;

/** Sends problem walls to the maker as long as the service wants them; answers the operation that stops it. */
export function startRilvaReporting({
  getReporterId,
  trail = defaultTrail,
  siteKey = RILVA_SITE_KEY,
  fetchImpl,
  now = Date.now,
  every = (run, ms) => {
    const timer = setInterval(run, ms);
    return () => clearInterval(timer);
  },
}: {
  getReporterId: () => Promise<string>;
  trail?: RilvaTrail;
  siteKey?: string;
  fetchImpl?: typeof fetch;
  now?: () => number;
  /** Repeats an operation; answers how to end that. */
  every?: (run: () => void, ms: number) => () => void;
}): () => void {
  if (!siteKey.trim()) {
    trail.setWallsOn(false);
    return () => {};
  }
  let stopped = false;
  let asking = false;
  let askedAt = 0;

  const askConfig = async () => {
    if (asking || stopped) return;
    asking = true;
    askedAt = now();
    try {
      const { walls } = await fetchRilvaConfig({ siteKey, fetchImpl });
      if (!stopped) trail.setWallsOn(walls);
    } catch {
      // Asked again in a minute.
    } finally {
      asking = false;
    }
  };
  const tick = async () => {
    if (stopped || trail.wallsOn() === false) return;
    if (trail.wallsOn() === null) {
      if (now() - askedAt >= ASK_AGAIN_MS) await askConfig();
    } else if (trail.queued().length) {
      await trail.flushWalls({ siteKey, reporterId: await getReporterId(), fetchImpl });
    }
  };

  void askConfig();
  const cancel = every(() => void tick().catch(() => {}), FLUSH_EVERY_MS);
  return () => {
    stopped = true;
    cancel();
  };
}
