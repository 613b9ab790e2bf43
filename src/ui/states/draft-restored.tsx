/*
 * Shows one centred line with a notice and a way to undo it, and leaves the emptying to the
 * caller.
 */
import { Row } from '../base/row';
import { colors, space } from '../base/tokens';
import { Press } from '../controls/press';
import { Text } from '../text/text';

/** Tells that a sheet opened with what was typed before; `onClear` empties it. */
export function DraftRestored({ onClear }: { onClear: () => void }) {
  // "polite" lets a screen reader finish its sentence before it reads the notice; the dot is
  // hidden from it as mere decoration.
  return (
    <Row aria-live="polite" style={{ justifyContent: 'center', gap: space[2] }}>
      <Text variant="caption" color={colors.textMuted}>
        Draft restored
      </Text>
      <Text variant="caption" color={colors.textFaint} aria-hidden>
        ·
      </Text>
      <Press label="Clear the restored draft" onPress={onClear} reach={space[3]}>
        <Text variant="caption">Clear</Text>
      </Press>
    </Row>
  );
}
