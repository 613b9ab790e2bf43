import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useFontScaleCap, useLargeLetters } from '../base/font-scale';
import { textScale } from '../base/scaled-text';
import { space } from '../base/tokens';

type NameLineProps = {
  name: ReactNode;
  /** At the end of the line. */
  children?: ReactNode;
};

/** Somebody’s name and an amount or buttons, which stand below it where they would leave too little of the name. */
export function NameLine({ name, children }: NameLineProps) {
  const largeLetters = useLargeLetters();
  const nameWidth = NAME_WIDTH * Math.min(textScale(), useFontScaleCap());
  return (
    <View style={styles.line}>
      <View style={{ flexGrow: 1, flexShrink: 1, flexBasis: largeLetters ? '60%' : nameWidth }}>{name}</View>
      {children ? <View style={{ marginLeft: 'auto' }}>{children}</View> : null}
    </View>
  );
}

/** Most surnames fit: they stand on a line of their own when they tell two people apart. */
const NAME_WIDTH = 96;

const styles = StyleSheet.create({
  line: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: space[3] },
});
