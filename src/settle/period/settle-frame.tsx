import { type ReactNode, useEffect, useRef } from 'react';
import { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { colors, OfflineNotice, PAGE_PAD, space, Text } from '@/ui';
import { AppRefreshControl } from '@/ui/states';

export type SettleFoot = { caption?: string; children?: ReactNode };

type SettleFrameProps = {
  /** The period on show: another one begins at its top. */
  period: string;
  /** Why the last load failed. */
  error: Error | null;
  onRetry: () => void;
  refreshing?: boolean;
  onRefresh?: () => void;
  /** Under the content: what can be done with the period. */
  foot?: SettleFoot | null;
  /** The screen's sheets. */
  overlay?: ReactNode;
  children: ReactNode;
};

/** The body of a settle screen, under its header. */
export function SettleFrame({
  period,
  error,
  onRetry,
  refreshing = false,
  onRefresh,
  foot,
  overlay,
  children,
}: SettleFrameProps) {
  const { bottom } = useSafeAreaInsets();
  const scroller = useRef<ScrollView>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: what leads from one period to the next stands at the foot
  useEffect(() => scroller.current?.scrollTo({ y: 0, animated: false }), [period]);
  return (
    <View style={{ flex: 1, backgroundColor: colors.bg }}>
      <ScrollView
        ref={scroller}
        refreshControl={onRefresh && <AppRefreshControl refreshing={refreshing} onRefresh={onRefresh} />}
        contentContainerStyle={{
          paddingTop: space[3],
          paddingHorizontal: PAGE_PAD,
          paddingBottom: bottom + space[8],
        }}
      >
        {error && <OfflineNotice error={error} onRetry={onRetry} style={{ marginBottom: space[4] }} />}
        {children}
        {foot && (
          <View style={{ marginTop: space[6], gap: space[4] }}>
            {foot.caption && (
              <Text variant="caption" color={colors.textMuted} style={{ textAlign: 'center' }}>
                {foot.caption}
              </Text>
            )}
            {foot.children}
          </View>
        )}
      </ScrollView>
      {overlay}
    </View>
  );
}
