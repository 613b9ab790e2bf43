/*
 * Shows the base of the kit on one screen: brand marks, text variants, money figures and the
 * colour palette. The type and palette specimens are built by walking the textVariants and palette
 * objects, so an entry added there turns up here with no edit. The brand and money specimens are
 * written out by hand, each line picking another mix of size, sign, colour or currency.
 */
import { View } from 'react-native';
import { BrandMark, Card, colors, Money, PageHead, radius, Screen, space, Text, textVariants } from '@/ui';
import { palette } from '../base/palette';
import type { TextVariant } from '../base/tokens';
import { BrandGlyph } from '../icons/brand-mark';
import { Specimen } from './specimen';

export function FoundationsSection() {
  // Money takes its amount either as dollars or as whole cents, so the units differ between
  // neighbouring lines: 999999999999 cents is 9,999,999,999.99 and tries a very wide figure, while
  // 150000 cents is 1,500.00. The keys of textVariants need the cast because Object.keys is typed
  // as plain strings. Each variant prints its own name on one line, and each swatch has a border
  // so that a colour close to the background still shows its edge.
  return (
    <Screen topInset>
      <PageHead title="Hovi" caption="One house, one ledger, no awkward talks about money." />
      <Specimen title="Brand" row>
        <BrandMark size={64} />
        <BrandMark size={28} />
        <BrandMark size={64} withWordmark={false} />
        <View style={{ backgroundColor: palette.pine, borderRadius: radius.md, padding: space[3] }}>
          <BrandMark size={48} onDark />
        </View>
        <BrandMark size={32} tint={colors.textFaint} />
        <BrandGlyph size={24} />
        <BrandGlyph size={16} />
      </Specimen>
      <Specimen title="Type">
        {(Object.keys(textVariants) as TextVariant[]).map((variant) => (
          <Text key={variant} variant={variant} numberOfLines={1}>
            {variant}: Quiet Sundays
          </Text>
        ))}
      </Specimen>
      <Specimen title="Money">
        <Card>
          <Money dollars={1234.5} variant="display" />
          <Money dollars={-1234.5} variant="title1" faintSymbol />
          <Money dollars={86.4} variant="title2" signed color={colors.positive} />
          <Money dollars={-12.5} variant="title3" color={colors.negative} />
          <Money cents={999999999999} variant="bodyStrong" currency="GBP" />
          <Money cents={150000} variant="caption" currency="NPR" color={colors.textMuted} />
        </Card>
      </Specimen>
      <Specimen title="Palette" row>
        {Object.entries(palette).map(([name, color]) => (
          <View key={name} style={{ width: 84, gap: space[1] }}>
            <View
              style={{
                height: 44,
                borderRadius: radius.sm,
                borderWidth: 1,
                borderColor: colors.border,
                backgroundColor: color,
              }}
            />
            <Text variant="caption" color={colors.textMuted}>
              {name}
            </Text>
          </View>
        ))}
      </Specimen>
    </Screen>
  );
}
