import { useRouter } from 'expo-router';
import { View } from 'react-native';
import { goBackOr } from '@/shell/navigation/leave';
import { EmptyState } from '@/ui/empty-state';
import { colors } from '@/ui/tokens';

/** Stands in for every screen that is not built yet. */
export function ScreenToCome() {
  const canGoBack = useRouter().canGoBack();
  return (
    <View style={{ flexGrow: 1, justifyContent: 'center', backgroundColor: colors.bg }}>
      <EmptyState
        ghost="page"
        badge="…"
        title="Not here yet"
        hint="This screen is still being built."
        action={{ title: canGoBack ? 'Go back' : 'Go home', onPress: () => goBackOr('/') }}
      />
    </View>
  );
}
