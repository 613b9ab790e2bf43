import { fireAndForget } from '@/core/fire-and-forget';
import { createSignal } from '@/platform/signal';
import { type AllowedProps, sanitizeProps } from './usage-events';

const WAITING_MAX = 50;

/** What is used of the service's client kit; any of it may fail, or answer later. */
export type StatisticsClient = {
  capture(event: string, props: AllowedProps): unknown;
  screen(name: string): unknown;
  identify(userId: string): unknown;
  reset(): unknown;
  /** Adds properties to every later event. */
  register(props: Record<string, string>): unknown;
  optIn(): unknown;
  optOut(): unknown;
};

type Call = (client: StatisticsClient) => unknown;

const ignore = () => {};

/** Records usage events as long as the user lets it; nothing here ever fails towards its caller. */
export function createAnalytics({
  projectKey,
  makeClient,
  readChoice,
  writeChoice,
  region,
}: {
  /** Without one nothing is kept or sent. */
  projectKey: string;
  makeClient: (key: string, sendingAllowed: () => boolean) => StatisticsClient;
  readChoice: () => Promise<string | null>;
  writeChoice: (choice: 'on' | 'off') => Promise<unknown>;
  /** Country code of the phone's locale; asked for once there is somebody to tell, as the first look takes a while. */
  region: () => string | null;
}) {
  const key = projectKey.trim();
  /** Null until the stored choice has been read. */
  let consent: boolean | null = null;
  let waiting: Call[] = [];
  let client: StatisticsClient | null = null;
  let user: string | null = null;
  let identified: string | null = null;
  let started = false;
  const changed = createSignal();

  const run = (call: Call) => {
    const to = client;
    if (to) fireAndForget(() => call(to), ignore);
  };
  const registerRegion = () => {
    const country = client && region();
    if (country) run((to) => to.register({ country }));
  };

  function updateUser(): void {
    if (user && user !== identified) {
      const id = user;
      run((to) => to.identify(id));
    } else if (!user && identified) {
      run((to) => to.reset());
      registerRegion();
    }
    identified = user;
  }

  function openClient(): void {
    if (client || !key) return;
    try {
      client = makeClient(key, () => consent === true);
    } catch {
      return; // The next use tries again.
    }
    run((to) => to.optIn());
    registerRegion();
    updateUser();
  }

  function record(call: Call): void {
    if (!key || consent === false) return;
    if (consent === null) {
      if (waiting.length < WAITING_MAX) waiting.push(call);
      return;
    }
    openClient();
    run(call);
  }

  function apply(on: boolean): void {
    const wasOff = consent === false;
    const calls = waiting;
    consent = on;
    waiting = [];
    if (on) {
      if (wasOff) run((to) => to.optIn());
      if (client) updateUser();
      openClient();
      calls.forEach(run);
    } else {
      run((to) => to.optOut());
    }
    changed.raise();
  }

  return {
    configured: key !== '',
    isEnabled: () => consent,

    async start(): Promise<void> {
      if (started) return;
      started = true;
      const stored = await readChoice().catch(() => null);
      // A choice made in the meantime is the newer one.
      if (consent === null) apply(stored !== 'off');
    },

    track(event: string, props?: Record<string, unknown>): void {
      const allowed = sanitizeProps(event, props);
      if (allowed) record((to) => to.capture(event, allowed));
    },

    screen: (name: string) => record((to) => to.screen(name)),

    setUser(userId: string | null): void {
      user = userId;
      if (consent && client) updateUser();
    },

    async setEnabled(on: boolean): Promise<void> {
      apply(on);
      await writeChoice(on ? 'on' : 'off').catch(() => {});
    },

    subscribe: changed.listen,
  };
}
