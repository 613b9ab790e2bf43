import type { ReactNode } from 'react';
import { type ScrollViewProps, View } from 'react-native';
import { BOTTOM_INSET, colors, PAGE_PAD, SheetScroll } from '@/ui';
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
        <SheetScroll
          refreshControl={refreshControl}
          contentContainerStyle={{ padding: PAGE_PAD, paddingBottom: BOTTOM_INSET }}
        >
          {children}
        </SheetScroll>
      )}
    </View>
  );
}
