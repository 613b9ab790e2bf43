/*
 * Shows the welcome flow in replay mode from its first page, with one `close` for both the flow
 * and Android's back button.
 */
import { useEffect } from 'react';
import { BackHandler, View } from 'react-native';
import { goBackOr } from '@/shell/navigation/leave';
import { FlowModeProvider } from '@/welcome/flow';
import { SIGN_IN_GROUND } from '@/welcome/sign-in';
import { WelcomeFlow } from './welcome-flow';

const close = () => goBackOr('/settings');

/** The welcome flow again, for somebody who is signed in. */
export function HowHoviWorks() {
  useEffect(() => {
    // Returning true marks the press as handled; otherwise the default back action would run as
    // well.
    const back = BackHandler.addEventListener('hardwareBackPress', () => {
      close();
      return true;
    });
    return () => back.remove();
  }, []);
  return (
    <View style={{ flex: 1, backgroundColor: SIGN_IN_GROUND }}>
      <FlowModeProvider mode="replay" close={close}>
        <WelcomeFlow startAt="welcome" />
      </FlowModeProvider>
    </View>
  );
}
