import { View } from 'react-native';
import { clearedLine, rowCaption, rowShape, rowTitle } from '@/money/ledger-rows';
import type { DirectLedgerRow } from '@/money/records';
import { settleUpHref, settleUpIouExplainer } from '@/money/settle-up-iou';
import { Button, colors, Money, Sheet, space, Text } from '@/ui';
import { ConfirmPanel } from '@/ui/interaction/confirm';
import type { SettleUpIou } from '../ledger/ledger-data';
import { PaymentProof } from './payment-proof';
import type { OpenLine } from './use-open-line';

type LineSheetProps = {
  openLine: OpenLine;
  name: string;
  /** The settle-up that alone can change the line. */
  origin: SettleUpIou | null;
  onSettleUp: (href: string) => void;
};

/** One line of the ledger, and what can be done with it. */
export function LineSheet({ openLine, name, origin, onSettleUp }: LineSheetProps) {
  const { line, removal, question } = openLine;
  return (
    <Sheet
      visible={line !== null}
      onClose={openLine.close}
      dismissible={!removal?.busy}
      title={line && !removal ? rowTitle(line, name) : undefined}
      label={removal ? question?.title : undefined}
    >
      {line && question && removal ? (
        <ConfirmPanel
          {...question}
          destructive
          busy={removal.busy}
          failure={removal.failure}
          onAction={openLine.remove}
          onDismiss={openLine.keep}
        />
      ) : (
        line && (
          <View style={{ alignItems: 'center', gap: space[4] }}>
            <LineFacts line={line} name={name} />
            {origin ? (
              <FromSettleUp origin={origin} onOpen={onSettleUp} />
            ) : (
              line.mine && (
                <Button
                  title={line.source === 'carry' ? 'Write off' : 'Delete'}
                  variant="danger"
                  onPress={openLine.askToRemove}
                  style={{ alignSelf: 'stretch' }}
                />
              )
            )}
          </View>
        )
      )}
    </Sheet>
  );
}

function LineFacts({ line, name }: { line: DirectLedgerRow; name: string }) {
  const cleared = clearedLine(line, name);
  const note = rowShape(line) === 'payment' && line.note?.trim();
  return (
    <>
      <View style={{ alignItems: 'center', gap: space[1] }}>
        <Money cents={line.signed_cents} variant="title2" signed color={inkOf(line.signed_cents)} />
        <Text variant="caption" color={colors.textMuted} style={{ textAlign: 'center' }}>
          {rowCaption(line, name)}
        </Text>
      </View>
      {cleared && (
        <View style={{ alignItems: 'center' }}>
          <Text variant="bodyStrong" style={{ textAlign: 'center' }}>
            {cleared.cleared}
          </Text>
          {cleared.after && (
            <Text variant="caption" color={colors.textMuted} style={{ textAlign: 'center' }}>
              {cleared.after}
            </Text>
          )}
        </View>
      )}
      {note && <Text style={{ textAlign: 'center' }}>{note}</Text>}
      {line.photo_path && <PaymentProof path={line.photo_path} />}
    </>
  );
}

const inkOf = (cents: number) =>
  cents > 0 ? colors.positive : cents < 0 ? colors.negative : colors.textMuted;

function FromSettleUp({ origin, onOpen }: { origin: SettleUpIou; onOpen: (href: string) => void }) {
  const href = settleUpHref(origin);
  return (
    <View style={{ alignSelf: 'stretch', gap: space[3] }}>
      <Text color={colors.textMuted} style={{ textAlign: 'center' }}>
        {settleUpIouExplainer(origin)}
      </Text>
      {href && <Button title="Open settle-up" variant="secondary" onPress={() => onOpen(href)} />}
    </View>
  );
}
