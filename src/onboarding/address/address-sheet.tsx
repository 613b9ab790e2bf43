/*
 * Lets the user type an address, pick a suggestion and hand the full address to the caller. The
 * typed text feeds the search hook, whose suggestions become rows; pressing a row fetches the
 * details by placeId and passes them to onPick. A failed fetch is shown through the hook's own
 * error, in the same place as the search's errors. Closing is left to the caller, so the finder
 * has to be usable again after each fetch.
 */
import { useState } from 'react';
import { ActivityIndicator, StyleSheet, TextInput, View } from 'react-native';
import type { PickedAddress } from '@/core/address';
import { FIELD_EDGE_STRONG, fieldBox, GLYPH, NEGATIVE, WASH } from '@/first-run/setup-chrome';
import { FAINT, Glyph24, GOLD_INK, HAIRLINE, INK, MUTED, T } from '@/first-run/story-kit';
import { type AddressSuggestion, lookUpFailure, useAddressSearch } from '@/house';
import { hapticSelect } from '@/platform/haptics';
import { fonts, MAX_FONT_SCALE, Sheet, space } from '@/ui';
import { nameLines } from '@/ui/base/font-scale';
import { scaledText } from '@/ui/base/scaled-text';
import { Press } from '@/ui/controls/press';

/**
 * Both placeholder and accessible name, so the field still has a name once typed text hides the
 * placeholder.
 */
const SEARCH = 'Search your address';

type AddressSheetProps = {
  visible: boolean;
  /** The address chosen so far; its suggestion is marked. */
  current?: Pick<PickedAddress, 'placeId'> | null;
  /** The caller closes the sheet. */
  onPick: (address: PickedAddress) => void;
  onClose: () => void;
};

/** Finds a street address in Australia. */
export function AddressSheet({ visible, current, onPick, onClose }: AddressSheetProps) {
  return (
    <Sheet visible={visible} size="medium" title="Your address" onClose={onClose}>
      {/* Each opening mounts it anew, and so begins with an empty search. */}
      <AddressFinder current={current} onPick={onPick} />
    </Sheet>
  );
}

function AddressFinder({ current, onPick }: Pick<AddressSheetProps, 'current' | 'onPick'>) {
  const [text, setText] = useState('');
  // The placeId being fetched, or null. It blocks a further choice and tells which row shows the
  // spinner.
  const [loading, setLoading] = useState<string | null>(null);
  const search = useAddressSearch(text);

  async function choose(placeId: string): Promise<void> {
    // A press during a fetch is dropped, so a second address doesn't compete with the one on its
    // way.
    if (loading) return;
    hapticSelect();
    setLoading(placeId);
    // Removes the message of an earlier failure before the new attempt.
    search.setError(null);
    try {
      // onPick runs inside the try, so an error it throws at once is shown like a failed fetch.
      onPick(await search.retrieve(placeId));
    } catch (error) {
      search.setError(lookUpFailure(error));
    }
    // Reached after success and failure alike; without it a failed fetch would leave the rows
    // dead.
    setLoading(null);
  }

  return (
    <View style={{ minHeight: 320 }}>
      {/* It stands under the sheet's title, not under a label. */}
      <View style={[fieldBox(FIELD_EDGE_STRONG), { marginTop: 0 }]}>
        <Glyph24 d={GLYPH.search} size={20} color={FAINT} />
        <TextInput
          autoFocus
          value={text}
          onChangeText={setText}
          aria-label={SEARCH}
          placeholder={SEARCH}
          placeholderTextColor={FAINT}
          autoCapitalize="words"
          autoCorrect={false}
          autoComplete="street-address"
          returnKeyType="search"
          maxFontSizeMultiplier={MAX_FONT_SCALE}
          style={[styles.input, scaledText(styles.inputText, MAX_FONT_SCALE)]}
        />
        {search.searching && <ActivityIndicator size="small" color={MUTED} />}
      </View>
      {search.error && (
        <T size={13} line={18} color={NEGATIVE} grows accessibilityRole="alert" style={{ marginTop: 10 }}>
          {search.error}
        </T>
      )}
      <View aria-live="polite" style={{ marginTop: space[3] }}>
        {search.suggestions.map((suggestion, index) => (
          <SuggestionRow
            key={suggestion.placeId}
            suggestion={suggestion}
            first={index === 0}
            chosen={suggestion.placeId === current?.placeId}
            loading={suggestion.placeId === loading}
            onPress={() => void choose(suggestion.placeId)}
          />
        ))}
      </View>
    </View>
  );
}

/**
 * The first row has no line above it. A row can be chosen and loading at once, and then the
 * spinner takes the place of the check mark.
 */
type SuggestionRowProps = {
  suggestion: AddressSuggestion;
  first: boolean;
  chosen: boolean;
  loading: boolean;
  onPress: () => void;
};

function SuggestionRow({ suggestion, first, chosen, loading, onPress }: SuggestionRowProps) {
  const { primary, secondary } = suggestion;
  // Cut only from the end and only after a comma: "Sampleton VIC, Australia" shows as "Sampleton
  // VIC". The accessible label keeps the full text, and an empty rest leaves out the second line.
  const place = secondary.replace(/, Australia$/i, '');
  return (
    <Press
      label={[primary, secondary].filter(Boolean).join(', ')}
      selected={chosen}
      busy={loading}
      onPress={onPress}
      style={[styles.row, !first && styles.line, chosen && styles.chosen]}
      pressedStyle={{ opacity: 0.6 }}
    >
      <View style={{ flex: 1 }}>
        <T size={15} line={20} weight="600" color={INK} grows numberOfLines={nameLines()}>
          {primary}
        </T>
        {place !== '' && (
          <T size={13} line={18} color={MUTED} grows numberOfLines={nameLines()}>
            {place}
          </T>
        )}
      </View>
      {loading ? (
        <ActivityIndicator size="small" color={MUTED} />
      ) : (
        chosen && <Glyph24 d={GLYPH.check} size={18} color={GOLD_INK} />
      )}
    </Press>
  );
}

/**
 * The chosen style comes after the line style and changes only the border's colour, so the 1-point
 * border still takes its space and the row keeps its height when it is marked.
 */
const styles = StyleSheet.create({
  input: { flex: 1, minWidth: 0, paddingVertical: 12, color: INK },
  inputText: { fontFamily: fonts.medium, fontWeight: '500', fontSize: 16, lineHeight: 21 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 56,
    paddingHorizontal: 12,
    paddingVertical: 8,
  },
  line: { borderTopWidth: 1, borderTopColor: HAIRLINE },
  chosen: { borderRadius: 12, borderTopColor: 'transparent', backgroundColor: WASH },
});
