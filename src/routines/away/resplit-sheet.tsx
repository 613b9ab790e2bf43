import { useState } from 'react';
import { View } from 'react-native';
import { failureWords } from '@/core/problems';
import { formatMoney } from '@/money/money';
import { type ResplitPlan, resplitSummary } from '@/money/resplit-by-days';
import { colors, Row, Sheet, space, Text } from '@/ui';
import { nameLines } from '@/ui/base/font-scale';
import { ConfirmPanel } from '@/ui/confirm';

type ResplitSheetProps = {
  visible: boolean;
  plans: readonly ResplitPlan[];
  viewerId: string;
  /** Whose time away has changed. */
  subjectId: string;
  nameOf: (userId: string) => string;
  currency: string;
  /** Throws the sentence to show. */
  onUpdate: () => Promise<void>;
  /** However the sheet closes. */
  onClose: () => void;
};

/** Shows what a change of time away does to bills that are split by days at home, and asks whether to do it. */
export function ResplitSheet({ visible, plans, onUpdate, onClose, ...people }: ResplitSheetProps) {
  const [busy, setBusy] = useState(false);
  const [failure, setFailure] = useState<string | null>(null);

  async function update(): Promise<void> {
    if (busy) return;
    setBusy(true);
    setFailure(null);
    try {
      await onUpdate();
      onClose();
    } catch (error) {
      setFailure(failureWords(error, 'That didn’t work. Try again.'));
    } finally {
      setBusy(false);
    }
  }

  function leave(): void {
    setFailure(null);
    onClose();
  }

  return (
    <Sheet
      visible={visible && plans.length > 0}
      title="Update these bills?"
      subtitle={resplitSummary(plans)}
      dismissible={!busy}
      onClose={leave}
    >
      <View style={{ marginBottom: space[5] }}>
        {plans.map((plan, place) => (
          <PlanRow key={plan.expenseId} plan={plan} first={place === 0} {...people} />
        ))}
      </View>
      <ConfirmPanel
        action="Update"
        dismiss="Not now"
        busy={busy}
        failure={failure}
        onAction={() => void update()}
        onDismiss={leave}
      />
    </Sheet>
  );
}

type PlanRowProps = Pick<ResplitSheetProps, 'viewerId' | 'subjectId' | 'nameOf' | 'currency'> & {
  plan: ResplitPlan;
  first: boolean;
};

function PlanRow({ plan, first, viewerId, subjectId, nameOf, currency }: PlanRowProps) {
  const shown = [viewerId, subjectId].filter((id) => id in plan.old || id in plan.new);
  const whose = shown.find((id) => plan.old[id] !== plan.new[id]) ?? shown[0];
  const share = (cents = 0) => formatMoney(cents / 100, currency);
  return (
    <Row
      style={{
        gap: space[3],
        paddingVertical: space[3],
        borderTopWidth: first ? 0 : 1,
        borderColor: colors.border,
      }}
    >
      <View style={{ flex: 1 }}>
        <Text variant="bodyStrong" numberOfLines={nameLines()}>
          {plan.description}
        </Text>
        {whose && (
          <Text variant="caption" color={colors.textMuted}>
            {whose === viewerId ? 'Your share' : `${nameOf(whose)}’s share`}
          </Text>
        )}
      </View>
      {whose && (
        <Text variant="bodyStrong" tabular>
          <Text color={colors.textMuted} tabular>
            {share(plan.old[whose])}
          </Text>
          {'  →  '}
          {share(plan.new[whose])}
        </Text>
      )}
    </Row>
  );
}
