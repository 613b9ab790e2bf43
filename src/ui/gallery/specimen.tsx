/*
 * Lays out a heading with its examples below it, in a column by default.
 */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { SectionTitle, space } from '@/ui';

/** A titled part of a gallery section. */
export function Specimen({ title, children, row }: { title: string; children: ReactNode; row?: boolean }) {
  // Without `row` the spread adds nothing; with it the children run sideways and wrap, keeping the
  // same gap.
  return (
    <View>
      <SectionTitle>{title}</SectionTitle>
      <View
        style={{
          gap: space[3],
          ...(row && { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' }),
        }}
      >
        {children}
      </View>
    </View>
  );
}
