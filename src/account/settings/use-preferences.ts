import { useState } from 'react';
import { updateProfile } from '@/core/people/profiles';
import { type BannerProblem, bannerProblem } from '@/core/problems';
import { useSession } from '@/core/session/session-provider';
import { setUsageStats, useUsageStats } from '@/core/statistics/usage-statistics';
import { showToast } from '@/ui/toasts';

/** The two choices that the settings hold themselves, and what went wrong with the last one. */
export function usePreferences() {
  const { session, profile, refreshHouse } = useSession();
  const usageStats = useUsageStats();
  const [choice, setChoice] = useState<boolean | null>(null);
  const [problem, setProblem] = useState<BannerProblem | null>(null);
  const userId = session?.user.id;

  async function chooseShareScans(on: boolean): Promise<void> {
    if (!userId) return;
    setProblem(null);
    setChoice(on);
    try {
      await updateProfile(userId, { share_scans: on });
    } catch (error) {
      setChoice(null);
      setProblem(bannerProblem(error, 'Couldn’t save receipt scanning.', () => void chooseShareScans(on)));
      return;
    }
    await refreshHouse();
    setChoice(null);
    showToast(on ? 'Scans will help train the scanner' : 'Scans stay on your phone');
  }

  return {
    problem,
    sharesScans: choice ?? profile?.share_scans === true,
    chooseShareScans: (on: boolean) => void chooseShareScans(on),

    sharesUsage: usageStats !== false,
    usageKnown: usageStats !== null,
    chooseShareUsage(on: boolean): void {
      setProblem(null);
      void setUsageStats(on);
      showToast(on ? 'Usage stats on' : 'Usage stats off');
    },
  };
}
