import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { useHouseless } from '@/core/flags/houseless';
import { joinIntentNow, setJoinIntent } from '@/core/invitations/first-run';
import { useSession } from '@/core/session/session-provider';
import { HomeStep } from './home-step/home-step';
import { HouseSetup } from './house-setup/house-setup';

/** Where somebody without a house finds one: newcomers set it up step by step, all others choose. */
export function Onboarding() {
  const { mode } = useLocalSearchParams<{ mode?: string }>();
  const { house } = useSession();
  const houseless = useHouseless();
  const joins = mode === 'join';
  const [settingUp, setSettingUp] = useState(
    () => !house && houseless !== true && !joins && !joinIntentNow(),
  );
  const startHouse = () => {
    void setJoinIntent(false);
    setSettingUp(true);
  };
  if (settingUp) return <HouseSetup route="onboarding" onJoinCode={() => setSettingUp(false)} />;
  return (
    <HomeStep
      joins={joins}
      onStartHouse={startHouse}
      // Without a code one starts a house, or goes without.
      onBackToProfile={startHouse}
    />
  );
}
