import type { ReactNode } from 'react';
import { type ScrollViewProps, View } from 'react-native';
import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import { BOTTOM_INSET, colors, PAGE_PAD, space } from '@/ui';
import { AppHeader } from '@/ui/headers/app-header';

type AccountPageProps = {
  title: string;
  refreshControl?: ScrollViewProps['refreshControl'];
  children?: ReactNode;
};

/** The frame of the account's pages: fields stay above the keyboard. Without content there is only the header. */
export function AccountPage({ title, refreshControl, children }: AccountPageProps) {
  return (
    <View style={{ flex: 1, backgroundColor: colors.bg }}>
      <AppHeader title={title} fallback="/settings" />
      {children && (
        <KeyboardAwareScrollView
          refreshControl={refreshControl}
          keyboardShouldPersistTaps="handled"
          bottomOffset={space[6]}
          contentContainerStyle={{ padding: PAGE_PAD, paddingBottom: BOTTOM_INSET }}
        >
          {children}
        </KeyboardAwareScrollView>
      )}
    </View>
  );
}
