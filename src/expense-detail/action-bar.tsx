/*
 * Renders the buttons that an expense page offers its viewer, plus a line of explanation where the
 * viewer can do little. A settlement is checked first, then the viewer's access decides between
 * asking for changes, changing directly, and at most picking a category. The branches build plain
 * Action records, and one shared component turns those into pressable pills, so another button
 * needs only another record. The steps behind the buttons come in through props, and no state is
 * held here.
 */
import { View } from 'react-native';
import {
  andList,
  canChangeCategory,
  canChangeDirectly,
  expenseAccess,
  expenseApprovers,
  expenseChangeMode,
  orList,
} from '@/core/expenses/change-rules';
import { categoryInfo } from '@/money/categories';
import { colors, control, iconSize, Row, radius, space, Text } from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon, type IconName } from '@/ui/icons/icon';
import { Panel } from './panel';
import { pendingRequests } from './requests';
import type { LoadedExpense } from './use-expense-detail';
import type { ExpenseSteps } from './use-expense-steps';

type ActionBarProps = {
  detail: LoadedExpense;
  steps: ExpenseSteps;
  /** Null while there is no photo to show. */
  onShowPhoto: (() => void) | null;
};

type Action = {
  icon: IconName;
  label: string;
  /**
   * Goes to the button as its accessibility label, while label is the visible text. label also
   * serves as the React key, so two actions in one row must not share it.
   */
  spoken: string;
  tint: string;
  /** Without it the button only tells. */
  onPress?: () => void;
};

/** What the viewer may do with the expense. */
export function ActionBar({ detail, steps, onShowPhoto }: ActionBarProps) {
  const { expense, group, members, people } = detail;
  const { viewerId, inSentence } = people;
  const access = expenseAccess(expense, viewerId, members, expenseChangeMode(group.settings));
  // Kept as an array because its two uses join it differently: orList for the people who may
  // decide a request, andList for the closing notice.
  const approvers = expenseApprovers(expense, members).map(inSentence);

  // An empty array rather than null lets the branches below spread it without a check. The receipt
  // comes first in the row, and it is the one button that outlasts a settlement.
  const photo: Action[] = onShowPhoto
    ? [
        {
          icon: 'receipt-outline',
          label: 'Receipt',
          spoken: 'View receipt',
          tint: colors.text,
          onPress: onShowPhoto,
        },
      ]
    : [];

  // Has to come before the access checks. Somebody whose access would allow direct changes must
  // still get no edit or delete button once the expense belongs to a settlement.
  if (expense.settlement_id) {
    return (
      <>
        <LockNotice />
        <Actions actions={photo} />
      </>
    );
  }
  if (access === 'request') {
    return <Actions actions={[...photo, ...requestActions(detail, steps, orList(approvers))]} />;
  }
  if (canChangeDirectly(access)) return <Actions actions={[...photo, ...directActions(steps)]} />;

  // Reached only by viewers who may neither change the expense nor ask for a change. Some of them
  // may still file it under a category; the rest see the receipt button, if there is a photo, and
  // the notice.
  const mayCategorise = canChangeCategory(expense, viewerId, members);
  return (
    <>
      <Actions actions={mayCategorise ? [...photo, categoryAction(detail, steps)] : photo} />
      <Text variant="caption" color={colors.textMuted}>
        {`Only ${andList(approvers)} can change this expense. You can still comment below.`}
      </Text>
    </>
  );
}

const directActions = (steps: ExpenseSteps): Action[] => [
  {
    icon: 'create-outline',
    label: 'Edit',
    spoken: 'Edit this expense',
    tint: colors.accentInk,
    onPress: steps.openForm,
  },
  {
    icon: 'trash-outline',
    label: 'Delete',
    spoken: 'Delete this expense',
    tint: colors.negative,
    // void drops the promise, so the button neither waits for the deletion nor learns how it
    // ended; the step has to report that itself.
    onPress: () => void steps.remove(),
  },
];

function requestActions(
  { expense, people }: LoadedExpense,
  steps: ExpenseSteps,
  approvers: string,
): Action[] {
  // Only the viewer's own pending request to delete counts. If Cai has asked and Ada is looking,
  // Ada still gets an active "Ask to delete"; if Ada asked, her button turns into the "Asked to
  // delete" one, which has no onPress and only tells.
  const asked = pendingRequests(expense.expense_edits).some(
    (request) => request.deletes && request.edited_by === people.viewerId,
  );
  return [
    {
      icon: 'create-outline',
      label: 'Suggest edit',
      spoken: `Suggest an edit, ${approvers} decides`,
      tint: colors.accentInk,
      onPress: steps.openForm,
    },
    asked
      ? {
          icon: 'hourglass-outline',
          label: 'Asked to delete',
          spoken: `Asked to delete, waiting on ${approvers}`,
          tint: colors.text,
        }
      : {
          icon: 'trash-outline',
          label: 'Ask to delete',
          spoken: 'Ask to delete this expense',
          tint: colors.negative,
          onPress: () => void steps.askDelete(),
        },
  ];
}

/**
 * Opens the same form as a full edit; only the wording and the icon differ. The icon is looked up
 * in the trip or the house set, so it shows the category the expense has now.
 */
const categoryAction = ({ expense, isTrip }: LoadedExpense, steps: ExpenseSteps): Action => ({
  icon: categoryInfo(expense.category, isTrip ? 'trip' : 'house').icon,
  label: 'Category',
  spoken: 'Change category',
  tint: colors.accentInk,
  onPress: steps.openForm,
});

/**
 * A single pill keeps its natural width, because flexGrow is 0 for one action and 1 for two or
 * more, which then share the row. An action without onPress is drawn disabled and at half opacity.
 */
function Actions({ actions }: { actions: Action[] }) {
  // Avoids an empty row, for instance under the lock notice of an expense that has no photo.
  if (!actions.length) return null;
  return (
    <Row style={{ flexWrap: 'wrap', gap: space[2] }}>
      {actions.map(({ icon, label, spoken, tint, onPress }) => (
        <Press
          key={label}
          label={spoken}
          disabled={!onPress}
          onPress={onPress}
          style={{
            flexGrow: actions.length > 1 ? 1 : 0,
            minHeight: control.buttonSm,
            flexDirection: 'row',
            alignItems: 'center',
            justifyContent: 'center',
            gap: space[1],
            paddingHorizontal: space[2],
            borderRadius: radius.full,
            backgroundColor: colors.sunk,
            opacity: onPress ? 1 : 0.5,
          }}
          pressedStyle={{ backgroundColor: colors.border }}
        >
          <Icon name={icon} size={iconSize.sm} color={tint} />
          <Text variant="captionMedium" color={tint} numberOfLines={1}>
            {label}
          </Text>
        </Press>
      ))}
    </Row>
  );
}

function LockNotice() {
  return (
    <Panel style={{ borderColor: colors.positive, backgroundColor: colors.positiveWash }}>
      <Row style={{ gap: space[3] }}>
        <Icon name="lock-closed-outline" size={iconSize.md} color={colors.positive} />
        <View style={{ flex: 1 }}>
          <Text variant="bodyStrong" color={colors.positive}>
            Settled & locked — part of a settlement, can't be edited
          </Text>
        </View>
      </Row>
    </Panel>
  );
}
