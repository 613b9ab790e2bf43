import { useState } from 'react';
import { View } from 'react-native';
import { Cta } from '@/first-run/story-kit';
import { hapticToggle } from '@/platform/haptics';
import { Sheet, space } from '@/ui';
import { arrivedYears } from './arrived-years';
import { YearWheel } from './year-wheel';

const TITLE = 'In Australia since';

type YearSheetProps = {
  visible: boolean;
  value: number | null;
  /** The caller closes the sheet. */
  onPick: (year: number) => void;
  onClose: () => void;
};

/** Asks for the year since which somebody has lived in Australia. */
export function YearSheet({ visible, value, onPick, onClose }: YearSheetProps) {
  return (
    <Sheet visible={visible} title={TITLE} onClose={onClose}>
      {/* Each opening mounts it anew, and so begins with the caller's year. */}
      <YearChoice value={value} onPick={onPick} />
    </Sheet>
  );
}

function YearChoice({ value, onPick }: Pick<YearSheetProps, 'value' | 'onPick'>) {
  const [years] = useState(() => arrivedYears().reverse());
  const [year, setYear] = useState(value ?? years[years.length - 1]!);
  return (
    <View style={{ gap: space[5] }}>
      <YearWheel label={TITLE} years={years} value={year} onChange={setYear} />
      <Cta
        label="Done"
        arrow={false}
        onPress={() => {
          hapticToggle();
          onPick(year);
        }}
      />
    </View>
  );
}
