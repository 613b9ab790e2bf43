import { View } from 'react-native';
import { clearedLine, rowCaption, rowShape, rowTitle } from '@/money/ledger-rows';
import type { DirectLedgerRow } from '@/money/records';
import { settleUpHref, settleUpIouExplainer } from '@/money/settle-up-iou';
import { Button, colors, Money, Sheet, space, Text } from '@/ui';
import { ConfirmPanel } from '@/ui/confirm';
import type { SettleUpIou } from '../ledger/ledger-data';
import { PaymentProof } from './payment-proof';
import type { LedgerDetailState } from './use-ledger-detail';

type LedgerDetailSheetProps = {
  state: LedgerDetailState;
  /** What the user calls them. */
  friend: string;
  balanceCents: number;
  /** The settle-up that alone can change the line. */
  detailIou: SettleUpIou | null;
  openSettleUp: (href: string) => void;
};

/** One line of the ledger, and what can be done with it. */
export function LedgerDetailSheet(props: LedgerDetailSheetProps) {
  const { state, friend, balanceCents, detailIou, openSettleUp } = props;
  const { detail, removing, detailConfirm } = state;
  const isCarried = detail?.source === 'carry';
  // A carried balance that has been paid since has nothing left to write off.
  const canRemove = detail?.mine && !detailIou && (!isCarried || detail.signed_cents * balanceCents > 0);
  return (
    <Sheet
      visible={detail !== null}
      onClose={state.closeDetail}
      dismissible={!removing?.busy}
      title={detail && !removing ? rowTitle(detail, friend) : undefined}
      label={removing ? detailConfirm?.title : undefined}
    >
      {detailConfirm && removing && (
        <ConfirmPanel
          {...detailConfirm}
          {...removing}
          destructive
          onAction={state.removeDetail}
          onDismiss={() => state.setRemoving(null)}
        />
      )}
      {detail && !removing && (
        <View style={{ alignItems: 'center', gap: space[4] }}>
          <LineFacts line={detail} friend={friend} />
          {detailIou && <FromSettleUp origin={detailIou} onOpen={openSettleUp} />}
          {canRemove && (
            <Button
              title={isCarried ? 'Write off' : 'Delete'}
              variant="danger"
              onPress={() => state.setRemoving({ busy: false, failure: null })}
              style={{ alignSelf: 'stretch' }}
            />
          )}
        </View>
      )}
    </Sheet>
  );
}

function LineFacts({ line, friend }: { line: DirectLedgerRow; friend: string }) {
  const cleared = clearedLine(line, friend);
  // Without a method, the note stands in its place already.
  const note = rowShape(line) === 'payment' && line.method && line.note?.trim();
  return (
    <>
      <View style={{ alignItems: 'center', gap: space[1] }}>
        <Money cents={line.signed_cents} variant="title2" signed color={moneyColor(line.signed_cents)} />
        <Text variant="caption" color={colors.textMuted} style={{ textAlign: 'center' }}>
          {rowCaption(line, friend)}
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

/** On a light ground. */
const moneyColor = (cents: number) =>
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
