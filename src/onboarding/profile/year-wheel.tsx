import { useRef, useState } from 'react';
import {
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  ScrollView,
  StyleSheet,
  View,
} from 'react-native';
import { SUNK, T } from '@/first-run/story-kit';
import { hapticSelect } from '@/platform/haptics';

const ROW = 44;
const ROWS_AROUND = 2;

export type YearWheelProps = {
  label: string;
  years: readonly number[];
  value: number;
  onChange: (year: number) => void;
};

/** A wheel that stops on one year; the one in its middle is chosen. */
export function YearWheel({ label, years, value, onChange }: YearWheelProps) {
  const chosen = Math.max(0, years.indexOf(value));
  const wheel = useRef<ScrollView>(null);
  // Android scrolls whenever this changes, and would pull the wheel out from under a finger.
  const [start] = useState({ x: 0, y: chosen * ROW });

  const choose = (index: number) => {
    const year = years[Math.min(years.length - 1, Math.max(0, index))]!;
    if (year === value) return;
    hapticSelect();
    onChange(year);
  };
  const follow = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) =>
    choose(Math.round(nativeEvent.contentOffset.y / ROW));
  const turnBy = (step: number) => {
    const index = Math.min(years.length - 1, Math.max(0, chosen + step));
    wheel.current?.scrollTo({ y: index * ROW });
    choose(index);
  };

  return (
    <View
      accessible
      accessibilityRole="adjustable"
      accessibilityLabel={label}
      accessibilityValue={{ text: String(value) }}
      accessibilityActions={[{ name: 'increment' }, { name: 'decrement' }]}
      onAccessibilityAction={({ nativeEvent }) => turnBy(nativeEvent.actionName === 'increment' ? 1 : -1)}
    >
      <View style={styles.band} />
      <ScrollView
        ref={wheel}
        nestedScrollEnabled
        showsVerticalScrollIndicator={false}
        snapToInterval={ROW}
        decelerationRate="fast"
        scrollEventThrottle={32}
        onScroll={follow}
        contentOffset={start}
        style={{ height: ROW * (2 * ROWS_AROUND + 1) }}
        contentContainerStyle={{ paddingVertical: ROW * ROWS_AROUND }}
      >
        {years.map((year, index) => (
          <View key={year} style={styles.row}>
            <T
              size={20}
              line={26}
              weight={index === chosen ? '600' : '400'}
              style={{ opacity: index === chosen ? 1 : 0.4 }}
            >
              {year}
            </T>
          </View>
        ))}
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { height: ROW, alignItems: 'center', justifyContent: 'center' },
  band: {
    position: 'absolute',
    left: 0,
    right: 0,
    top: ROW * ROWS_AROUND,
    height: ROW,
    borderRadius: 12,
    backgroundColor: SUNK,
  },
});
