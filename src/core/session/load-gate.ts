/** Lets only the newest of overlapping loads write state, and tells once each when its data is in place. */
export function createLoadGate(onOpen: () => void) {
  let newest = 0;
  return {
    started: () => newest > 0,
    begin() {
      newest += 1;
      const own = newest;
      let opened = false;
      const current = () => own === newest;
      return {
        current,
        open(): void {
          if (opened || !current()) return;
          opened = true;
          onOpen();
        },
      };
    },
  };
}

export type LoadToken = ReturnType<ReturnType<typeof createLoadGate>['begin']>;
