/*
 * Lays out the sign-in screen for returning users: a backdrop that stays put, and over it a
 * scrolling column with the form and the banner for a pending invite. Back falls to `/welcome`
 * through `goBackOr`.
 */
import { StatusBar } from 'expo-status-bar';
import { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { goBackOr } from '@/shell/navigation/leave';
import { space } from '@/ui';
import { SIGN_IN_GROUND, SignInBackdrop } from './backdrop';
import { PendingInviteBanner } from './pending-invite-banner';
import { ReturningSignIn } from './returning-sign-in';

const RETURNING_PAD = space[6];
const RETURNING_BOTTOM = 28;

/** The plain door back in. Once somebody is signed in, the gate leads them off it. */
export function SignIn() {
  // The insets go into the scroll content's padding, not around the screen, so the backdrop still
  // reaches the edges. A bottom inset of 34 gives 34 + 28 = 62.
  const { top, bottom } = useSafeAreaInsets();
  return (
    <View style={{ flex: 1, backgroundColor: SIGN_IN_GROUND }}>
      <StatusBar style="light" />
      <SignInBackdrop />
      <ScrollView
        showsVerticalScrollIndicator={false}
        alwaysBounceVertical={false}
        contentContainerStyle={{
          flexGrow: 1,
          paddingTop: top + space[2],
          paddingHorizontal: RETURNING_PAD,
          paddingBottom: bottom + RETURNING_BOTTOM,
        }}
      >
        <ReturningSignIn
          onBack={() => goBackOr('/welcome')}
          banner={<PendingInviteBanner style={{ marginBottom: space[3] }} />}
        />
      </ScrollView>
    </View>
  );
}
