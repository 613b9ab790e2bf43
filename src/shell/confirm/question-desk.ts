import { afterSheets } from '@/ui/sheets/sheet-tracker';
import type { ConfirmRequest } from './hosts';
import { stepFailure } from './step-failure';

export type Question = ConfirmRequest & { busy: boolean; failure: string | null };

/** Holds the one question that a screen can have open; `draw` hears of each change. */
export function createQuestionDesk(draw: (question: Question | null) => void) {
  // Kept beside what is drawn, since a second press may come before the next drawing.
  let current: Question | null = null;
  let gone = false;

  function show(next: Question | null): void {
    current = next;
    if (!gone) draw(next);
  }

  function close(yes: boolean): void {
    const answered = current;
    if (!answered) return;
    show(null);
    if (yes) afterSheets(() => answered.resolve(true));
    else answered.resolve(false);
  }

  return {
    open(request: ConfirmRequest): void {
      if (current || gone) request.resolve(false);
      else show({ ...request, busy: false, failure: null });
    },
    async act(): Promise<void> {
      if (!current || current.busy) return;
      if (!current.run) return close(true);
      const running: Question = { ...current, busy: true, failure: null };
      show(running);
      try {
        await running.run?.();
        if (current === running) close(true);
      } catch (error) {
        if (current === running) show({ ...running, busy: false, failure: stepFailure(error) });
      }
    },
    dismiss: () => close(false),
    pressDismissButton(): void {
      const alt = current?.alt;
      close(false);
      if (alt) afterSheets(alt.onPress);
    },
    /** For as long as the screen is there; with it goes its question. */
    attach(): () => void {
      gone = false;
      return () => {
        gone = true;
        close(false);
      };
    },
  };
}
