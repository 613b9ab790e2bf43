import { View } from 'react-native';
import { colors } from '@/ui';
import { receiptBars } from './receipt-bars';

type BarcodeProps = { id: string; width: number; height: number };

/** Bars that belong to one receipt and fill the width exactly. */
export function Barcode({ id, width, height }: BarcodeProps) {
  const bars = receiptBars(id);
  const unit = width / bars.reduce((sum, bar) => sum + bar, 0);
  return (
    <View aria-hidden style={{ flexDirection: 'row', width, height }}>
      {bars.map((bar, index) => (
        <View
          // biome-ignore lint/suspicious/noArrayIndexKey: a bar is its place in the row
          key={index}
          style={{ width: bar * unit, height, backgroundColor: index % 2 ? undefined : colors.text }}
        />
      ))}
    </View>
  );
}
