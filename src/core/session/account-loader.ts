import { dataChanged } from '@/core/data/data-changed';
import { seatPhotoMap } from '@/core/photos/seat-photos';
import { settleWithin } from '@/core/settle-within';
import { type Account, NO_ACCOUNT, withAnswers, withMemberPhotos } from './account';
import { type AccountAnswers, fetchAccount, NO_ANSWERS, readSnapshot, writeSnapshot } from './account-data';
import { createLoadGate, type LoadToken } from './load-gate';
import { traceSignIn } from './sign-in-trace';
import { signOut } from './sign-out';

/** An account that has not come by then counts as out of reach, until its answer does come. */
const ACCOUNT_WAIT_MS = 5000;
/** The same at the start, where the phone knows the account and its pages. */
const START_WAIT_MS = 1000;

type Load = { for: string | null; offline: boolean; began: number; over: Promise<void> };
type LastLoad = { for: string | null; failed: boolean; began: number };
const NO_LOAD: LastLoad = { for: null, failed: false, began: 0 };

/** Where the account shows. */
export type AccountPlace = {
  setAccount: (change: (known: Account) => Account) => void;
  setLoadedFor: (userId: string | null) => void;
  /** The newest load has put its data in place. */
  onLoaded: () => void;
};

/** Loads accounts; of loads that overlap only the newest shows. */
export function createAccountLoader({ setAccount, setLoadedFor, onLoaded }: AccountPlace) {
  const gate = createLoadGate(onLoaded);
  let last = NO_LOAD;
  let running: Load | null = null;

  function load(userId: string | null, offline = false): Promise<void> {
    const began = Date.now();
    const over = run(userId, offline, began).finally(() => {
      if (running === own) running = null;
    });
    const own: Load = { for: userId, offline, began, over };
    running = own;
    return over;
  }

  async function run(userId: string | null, offline: boolean, began: number): Promise<void> {
    const token = gate.begin();
    try {
      if (!userId) {
        last = NO_LOAD;
        setAccount(() => NO_ACCOUNT);
        return;
      }
      const asked = fetchAccount(userId, offline);
      const isKnown = last.for !== userId && (await readSnapshot(userId)) !== null;
      const answers = await settleWithin(asked, isKnown ? START_WAIT_MS : ACCOUNT_WAIT_MS, NO_ANSWERS);
      await show(userId, answers, { offline, began, token });
      if (answers === NO_ANSWERS && !offline) {
        void asked.then((late) => show(userId, late, { offline, began, token })).catch(() => {});
      }
    } finally {
      if (token.current()) setLoadedFor(userId);
      token.open();
    }
  }

  async function show(
    userId: string,
    answers: AccountAnswers,
    { offline, began, token }: { offline: boolean; began: number; token: LoadToken },
  ): Promise<void> {
    const { profile, home, isAppAdmin } = answers;
    const anyFailed = profile.failed || home.failed;
    const snapshot = anyFailed ? await readSnapshot(userId) : null;
    if (!token.current()) return;
    // Deleted on another phone. Waited for, or the gate would take them for a newcomer meanwhile.
    if (profile.value?.deleted_at) return signOut({ everywhere: false });

    setLoadedFor(userId);
    traceSignIn('session: loaded', {
      profile: Boolean(profile.value),
      profileFailed: profile.failed,
      usernameChosen: profile.value?.username_chosen === true,
      house: Boolean(home.value?.house),
      houseFailed: home.failed,
      offline,
      snapshot: Boolean(snapshot),
    });
    // One that was only slow had nothing fail beside it.
    const isBack = last.for === userId && last.failed && !anyFailed && last.began !== began;
    last = { for: userId, failed: anyFailed, began };
    setAccount((known) => withAnswers(known, userId, answers, snapshot));
    token.open();
    // Screens that failed meanwhile load anew, and what waits on the phone is sent.
    if (isBack) dataChanged();

    if (!profile.failed && !home.failed) {
      void writeSnapshot(userId, { profile: profile.value, ...home.value, isAppAdmin });
    }
    if (home.value?.house) {
      const photos = await seatPhotoMap(home.value.house.id);
      if (photos && token.current()) setAccount((known) => withMemberPhotos(known, photos));
    }
  }

  return {
    load,
    /** For what tells of no write: a load for the same user that runs already will do. */
    loadOnce: (userId: string | null, offline = false): Promise<void> =>
      running && running.for === userId && running.offline === offline ? running.over : load(userId, offline),
    hasBegun: gate.started,
    last: () => last,
    running: () => running,
  };
}
