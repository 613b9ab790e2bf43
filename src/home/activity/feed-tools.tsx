import { StyleSheet, TextInput, View } from 'react-native';
import {
  colors,
  control,
  discRipple,
  iconSize,
  MAX_FONT_SCALE,
  pressedOpacity,
  Row,
  radius,
  space,
  type,
} from '@/ui';
import { scaledText } from '@/ui/base/scaled-text';
import { Press } from '@/ui/controls/press';
import { Icon, type IconName } from '@/ui/icons/icon';

type FeedToolsProps = {
  search: string;
  onSearch: (text: string) => void;
  /** Absent where there is nothing to filter. */
  filter?: { on: boolean; onPress: () => void };
  select?: { on: boolean; onPress: () => void };
};

/** Searching, narrowing and selecting, above the feed. */
export function FeedTools({ search, onSearch, filter, select }: FeedToolsProps) {
  return (
    <Row style={{ gap: space[2] }}>
      <SearchField text={search} onChange={onSearch} />
      {filter && (
        <RoundButton
          icon="options-outline"
          label={filter.on ? 'Filter and sort, some on' : 'Filter and sort'}
          {...filter}
        />
      )}
      {select && <RoundButton icon="checkmark-circle-outline" label="Select" {...select} />}
    </Row>
  );
}

function SearchField({ text, onChange }: { text: string; onChange: (text: string) => void }) {
  return (
    <View style={styles.field}>
      <Icon name="search" size={iconSize.md} color={colors.textMuted} />
      <TextInput
        value={text}
        onChangeText={onChange}
        placeholder="Search expenses"
        aria-label="Search expenses"
        placeholderTextColor={colors.textFaint}
        autoCapitalize="none"
        autoCorrect={false}
        returnKeyType="search"
        maxFontSizeMultiplier={MAX_FONT_SCALE}
        style={[scaledText(type.body, MAX_FONT_SCALE), styles.input]}
      />
      {text !== '' && (
        <Press label="Clear search" onPress={() => onChange('')} reach={10}>
          <Icon name="close-circle" size={iconSize.md} color={colors.textMuted} />
        </Press>
      )}
    </View>
  );
}

type RoundButtonProps = { icon: IconName; on: boolean; label: string; onPress: () => void };

function RoundButton({ icon, on, label, onPress }: RoundButtonProps) {
  return (
    <Press
      label={label}
      selected={on}
      onPress={onPress}
      ripple={discRipple(control.target)}
      style={[styles.round, on && { backgroundColor: colors.text, borderColor: colors.text }]}
      pressedStyle={{ opacity: pressedOpacity }}
    >
      <Icon name={icon} size={iconSize.md} color={on ? colors.onInk : colors.text} />
    </Press>
  );
}

const styles = StyleSheet.create({
  field: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space[2],
    height: control.target,
    paddingHorizontal: space[3],
    borderRadius: radius.full,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.card,
  },
  input: { flex: 1, minWidth: 0, height: '100%', paddingVertical: 0, color: colors.text },
  round: {
    width: control.target,
    height: control.target,
    borderRadius: radius.full,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.card,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
