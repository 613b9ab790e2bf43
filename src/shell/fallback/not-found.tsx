import { useIsFocused, useNavigation, useRouter } from 'expo-router';
import { View } from 'react-native';
import { Button, colors, EmptyState, PAGE_PAD, SHEET_HEADER_TOP, SheetHeader } from '@/ui';
import { goBackOr, openAlone } from '../navigation/leave';

const NOT_FOUND_TITLE = 'Not found';
const NOT_FOUND_HINT = 'This may have been deleted, or you no longer have access.';

/** For a screen whose record is gone or out of reach. */
export function NotFoundState() {
  const router = useRouter();
  // What lies behind may have gone by the time that this screen comes to the front.
  useIsFocused();
  // The router itself does not know yet when the app opens on this screen.
  const isAlone = !useNavigation().canGoBack();
  return (
    <EmptyState
      ghost="page"
      badge="?"
      title={NOT_FOUND_TITLE}
      hint={NOT_FOUND_HINT}
      action={
        isAlone
          ? { title: 'Back to Inbox', onPress: () => router.replace('/inbox') }
          : { title: 'Go back', onPress: () => router.back() }
      }
    />
  );
}

/** A sheet whose subject is gone, or that a link opened without one. */
export function NotFoundSheet({ title }: { title: string }) {
  return (
    <View style={{ flex: 1, padding: PAGE_PAD, paddingTop: SHEET_HEADER_TOP, backgroundColor: colors.bg }}>
      <SheetHeader title={title} onClose={() => goBackOr('/')} />
      <NotFoundState />
    </View>
  );
}

/** The screen of a path that leads nowhere. */
export function NotFound() {
  return (
    <View style={{ flex: 1, justifyContent: 'center', padding: PAGE_PAD, backgroundColor: colors.bg }}>
      <NotFoundState />
      <Button title="Go home" variant="secondary" onPress={() => openAlone('/')} />
    </View>
  );
}
