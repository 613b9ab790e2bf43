/*
 * Lets someone try receipt scanning inside the app tour, with the state in a hook and the drawing
 * in a component that takes the hook's return value as its props. A picked photo goes through
 * recognize and parseOcrLines, the built-in sample through parseReceipt, and both end in the same
 * `receipt` state. While that state is null the component offers the two ways to start; once it is
 * set, the component shows a short result with a button that clears it again.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { formatMoney } from '@/money/money';
import { pickImage } from '@/platform/images';
import { parseOcrLines, parseReceipt } from '@/receipts';
import { isOcrAvailable, recognize } from '@/receipts/parts';
import { showProblem } from '@/shell/alerts';
import { Button, Card, colors, space, Text } from '@/ui';
import { showToast } from '@/ui/toasts';
import { SAMPLE_RECEIPT } from './tour-pages';

/**
 * Limits the rows drawn, not the count above them: a receipt with 7 items says "7 items found" and
 * lists the first 4.
 */
const SHOWN_ITEMS = 4;

type Receipt = ReturnType<typeof parseReceipt>;

/** What the demo has read. The tour keeps it, so that it is still there when its page comes back. */
export function useReceiptDemo() {
  const [receipt, setReceipt] = useState<Receipt | null>(null);
  const [reading, setReading] = useState(false);

  const uploadReceipt = async (): Promise<void> => {
    // Serves two failures: a photo without items, where there is no error to pass on, and a step
    // that threw. Retrying starts from the image picker again, not from the photo that failed.
    const refuse = (error?: unknown) =>
      showProblem({
        title: 'Couldn’t read that receipt',
        message: 'Try a brighter, flatter photo, or use the Coles sample.',
        ghost: 'rows',
        error,
        retry: () => void uploadReceipt(),
      });
    try {
      const photo = await pickImage({ quality: 0.8 });
      if (!photo) return;
      if (!isOcrAvailable) return showToast('Scanning needs the installed app');
      // Set after the picker has closed, so the button shows its loading state during recognition
      // and not while a photo is being chosen.
      setReading(true);
      const read = parseOcrLines(await recognize(photo.uri));
      // Text that yields no items counts as a failure, so an empty result never replaces
      // `receipt`.
      if (read.items.length) setReceipt(read);
      else refuse();
    } catch (error) {
      refuse(error);
    } finally {
      // Runs on the early returns too, when no photo was picked or scanning is unavailable; there
      // the flag was still false and nothing changes.
      setReading(false);
    }
  };
  return { receipt, setReceipt, reading, uploadReceipt };
}

/** Reads a receipt of the user's own, or a sample, to show what scanning does. Nothing is stored. */
export function ReceiptDemo({
  receipt,
  setReceipt,
  reading,
  uploadReceipt,
}: ReturnType<typeof useReceiptDemo>) {
  if (!receipt) {
    return (
      <View style={styles.choices}>
        <Button
          title="Upload receipt"
          variant="secondary"
          small
          loading={reading}
          onPress={() => void uploadReceipt()}
          style={styles.choice}
        />
        <Button
          title="Use Coles sample"
          variant="ghost"
          small
          onPress={() => setReceipt(parseReceipt(SAMPLE_RECEIPT))}
          style={styles.choice}
        />
      </View>
    );
  }
  return (
    <Card style={styles.card}>
      <View style={styles.row}>
        <Text variant="bodyStrong" numberOfLines={1} style={styles.name}>
          {receipt.merchant ?? 'Receipt'}
        </Text>
        <Text variant="captionMedium" color={colors.positive}>
          {`${receipt.items.length} items found`}
        </Text>
      </View>
      {receipt.items.slice(0, SHOWN_ITEMS).map(({ name, price }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the rows of a read receipt stay as they are
        <View key={`${index}-${name}`} style={styles.row}>
          <Text variant="caption" color={colors.textMuted} numberOfLines={1} style={styles.name}>
            {name}
          </Text>
          <Text variant="caption" tabular>
            {formatMoney(price)}
          </Text>
        </View>
      ))}
      <Button title="Try another receipt" variant="ghost" small onPress={() => setReceipt(null)} />
    </Card>
  );
}

const styles = StyleSheet.create({
  choices: { flexDirection: 'row', gap: space[2] },
  choice: { flex: 1, paddingHorizontal: space[2] },
  card: { padding: space[3], gap: space[1] },
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: space[3] },
  name: { flex: 1 },
});
