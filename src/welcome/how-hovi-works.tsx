import { View } from 'react-native';
import { FlowModeProvider } from '@/first-run/flow';
import { SIGN_IN_GROUND } from '@/first-run/sign-in';
import { useScreenLayer } from '@/platform/layers';
import { goBackOr } from '@/shell/navigation/leave';
import { WelcomeFlow } from './welcome-flow';

const close = () => goBackOr('/settings');

/** The welcome flow again, for somebody who is signed in. */
export function HowHoviWorks() {
  useScreenLayer(true, close);
  return (
    <View style={{ flex: 1, backgroundColor: SIGN_IN_GROUND }}>
      <FlowModeProvider mode="replay" close={close}>
        <WelcomeFlow startAt="welcome" />
      </FlowModeProvider>
    </View>
  );
}
