import { colors } from '../base/tokens';
import { Press } from '../controls/press';
import { Text } from '../text/text';

type SheetSaveProps = { enabled: boolean; busy?: boolean; ink?: string; onPress: () => void };

/** "Save" as a word at the right end of a sheet's header. */
export function SheetSave({ enabled, busy = false, ink = colors.text, onPress }: SheetSaveProps) {
  return (
    <Press label="Save" busy={busy} disabled={!enabled} onPress={onPress} reach={12}>
      <Text variant="bodyStrong" color={enabled ? ink : colors.textFaint}>
        Save
      </Text>
    </Press>
  );
}
