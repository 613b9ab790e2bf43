import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { plural } from '@/money/text';
import { useLayer } from '@/platform/layers';
import { Button, colors, elevation, Money, PAGE_PAD, Row, space, Text } from '@/ui';
import { Press } from '@/ui/controls/press';
import { useToastsAbove } from '@/ui/toasts';
import type { Selection } from './use-selection';

type SelectionBarProps = {
  selection: Selection;
  currency: string;
  /** Search or filter hide some expenses. */
  narrowed: boolean;
  /** The list leaves this much free at its end. */
  onHeight: (height: number) => void;
};

/** How much is selected, and deleting it. */
export function SelectionBar({ selection, currency, narrowed, onHeight }: SelectionBarProps) {
  const { bottom } = useSafeAreaInsets();
  const toastsAbove = useToastsAbove();
  useLayer(true, selection.stop);
  const { count, cents, hint, allSelected } = selection;
  const all = allSelected ? 'Deselect all' : 'Select all';
  return (
    <View
      onLayout={(event) => {
        onHeight(event.nativeEvent.layout.height);
        toastsAbove(event);
      }}
      style={[styles.bar, elevation.float, { paddingBottom: Math.max(space[3], bottom) }]}
    >
      <Row style={{ justifyContent: 'space-between', gap: space[3] }}>
        {count ? (
          <Text variant="caption" aria-live="polite" style={{ flexShrink: 1 }}>
            {count} selected · <Money cents={cents} currency={currency} variant="caption" />
          </Text>
        ) : (
          <Text variant="caption" style={{ flexShrink: 1 }}>
            Tap expenses to select them
          </Text>
        )}
        {selection.canSelectAll && (
          <Press label={all} onPress={selection.toggleAllVisible} reach={8}>
            <Text variant="captionMedium" color={colors.accentInk}>
              {narrowed && !allSelected ? 'Select all shown' : all}
            </Text>
          </Press>
        )}
      </Row>
      {hint && (
        <Text variant="caption" color={colors.textMuted} style={{ marginTop: space[2] }}>
          {hint}
        </Text>
      )}
      <Button
        title={count ? `Delete ${plural(count, 'expense')}` : 'Delete'}
        variant="danger"
        icon="trash-outline"
        disabled={!count}
        onPress={selection.deletePicked}
        style={{ marginTop: space[3] }}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    paddingTop: space[3],
    paddingHorizontal: PAGE_PAD,
    backgroundColor: colors.card,
  },
});
