/*
 * Draws icon tiles in their variants and then the two complete icon sets, each icon above its
 * name. The sets are read from hoviIconNames and from the keys of iconGlyphs, so a new icon
 * appears without a change here. Labelled gives each one a cell of the same width, which keeps the
 * wrapped rows in columns.
 */
import { View } from 'react-native';
import { colors, HoviIconTile, IconTile, Screen, space, Text, wash } from '@/ui';
import { HoviIcon, type HoviIconName, hoviIconNames } from '../icons/hovi-icon';
import { Icon, type IconName } from '../icons/icon';
import { iconGlyphs } from '../icons/icon-glyphs';
import { Specimen } from './specimen';

export function IconsSection() {
  // The feature icons are drawn twice, in a tile and bare, while the interface icons are drawn
  // once at 24. The names also serve as React keys, which works because each set has its own list.
  return (
    <Screen topInset>
      <Specimen title="Tiles" row>
        <IconTile icon="home" />
        <IconTile icon="trash-outline" tint={colors.negative} background={wash(colors.negative)} />
        <IconTile icon="airplane" size={54} tint={colors.tripAccent} background={colors.tripWash} />
        <HoviIconTile icon="split-equally" />
        <HoviIconTile icon="split-equally" active />
        <HoviIconTile icon="hovi-brand" size={54} />
      </Specimen>
      <Specimen title="Features" row>
        {hoviIconNames.map((name: HoviIconName) => (
          <Labelled key={name} name={name}>
            <HoviIconTile icon={name} size={40} />
            <HoviIcon name={name} />
          </Labelled>
        ))}
      </Specimen>
      <Specimen title="Interface" row>
        {(Object.keys(iconGlyphs) as IconName[]).map((name) => (
          <Labelled key={name} name={name}>
            <Icon name={name} size={24} color={colors.text} />
          </Labelled>
        ))}
      </Specimen>
    </Screen>
  );
}

function Labelled({ name, children }: { name: string; children: React.ReactNode }) {
  // The caption shortens the name to fit a cell 84 wide: "trash-outline" becomes "trash –", while
  // "home" stays as it is. A string pattern replaces the first match alone, and a name still too
  // long is cut to one line.
  return (
    <View style={{ width: 84, alignItems: 'center', gap: space[1] }}>
      <View style={{ flexDirection: 'row', alignItems: 'center', gap: space[1] }}>{children}</View>
      <Text variant="caption" color={colors.textMuted} numberOfLines={1}>
        {name.replace('-outline', ' –')}
      </Text>
    </View>
  );
}
