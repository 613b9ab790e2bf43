import { type RefObject, useRef } from 'react';
import { View } from 'react-native';
import { type CategoryRow, categoriesFor, type GroupType } from '@/money/categories';
import type { NameOf } from '@/money/person-labels';
import type { PurchaseMoment } from '@/money/purchase-moment';
import { colors, Row, Skeleton, space } from '@/ui';
import { PersonOption } from '@/ui/form';
import { FaceAvatar, type PersonFace } from '@/ui/people';
import { barHeight } from './bar-height';
import { CategoryChip } from './category-marks';
import type { EditRights } from './edit-rights';
import { AutoTag, FormRow, FormRows, RowValue } from './form-rows';
import { WhenPanel } from './when-panel';

export type DetailRow = 'payer' | 'category' | 'when';

type DetailRowsProps = {
  rights: EditRights;
  openRow: DetailRow | null;
  onToggle: (row: DetailRow) => void;
  onClose: () => void;
  /** An opened row has its full height now. */
  onReveal: (row: RefObject<View | null>) => void;

  people: readonly string[];
  faceOf: (userId: string) => PersonFace;
  labelOf: NameOf;
  payerId: string;
  onPayer: (userId: string) => void;

  groupType: GroupType;
  category: CategoryRow;
  /** The app has guessed it. */
  categoryAuto: boolean;
  /** It is being worked out from a photo. */
  categoryPending: boolean;
  onCategory: (key: string) => void;

  when: PurchaseMoment<string>;
  whenLabel: string;
  onWhen: (moment: PurchaseMoment<string>) => void;

  splitValue: string;
  /** Why the split can't be saved. */
  splitProblem: string | null;
  splitNeedsLook: boolean;
  onSplit: () => void;
};

/** Who paid, for what, when, and how it is split. */
export function DetailRows(props: DetailRowsProps) {
  const { rights, openRow, onToggle, onClose, onReveal, faceOf, labelOf, payerId, category } = props;
  const payerRow = useRef<View>(null);
  const categoryRow = useRef<View>(null);
  const whenRow = useRef<View>(null);
  const payer = faceOf(payerId);
  const closing =
    <Value,>(choose: (value: Value) => void) =>
    (value: Value) => {
      choose(value);
      onClose();
    };

  return (
    <FormRows>
      <FormRow
        first
        ref={payerRow}
        icon="person-outline"
        label="Paid by"
        value={
          <Row style={{ gap: space[2], flexShrink: 1 }}>
            <FaceAvatar face={payer} size="xs" />
            <RowValue>{labelOf(payerId)}</RowValue>
          </Row>
        }
        accessibilityValue={labelOf(payerId)}
        open={openRow === 'payer'}
        onPress={() => onToggle('payer')}
        onContentLayout={() => onReveal(payerRow)}
        disabled={rights.lockedRest}
      >
        <View role="radiogroup" aria-label="Paid by">
          {props.people.map((id, index) => (
            <PersonOption
              key={id}
              single
              first={index === 0}
              person={faceOf(id)}
              name={labelOf(id)}
              checked={id === payerId}
              onPress={() => closing(props.onPayer)(id)}
            />
          ))}
        </View>
      </FormRow>
      <FormRow
        ref={categoryRow}
        icon={category.icon}
        label="Category"
        value={<CategoryValue {...props} />}
        accessibilityValue={props.categoryAuto ? `${category.label}, guessed` : category.label}
        open={openRow === 'category'}
        onPress={() => onToggle('category')}
        onContentLayout={() => onReveal(categoryRow)}
        disabled={rights.settled || !rights.categoryOpen}
      >
        <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: space[2] }}>
          {categoriesFor(props.groupType).map(({ key, label, icon }) => (
            <CategoryChip
              key={key}
              label={label}
              icon={icon}
              selected={key === category.key}
              onPress={() => closing(props.onCategory)(key)}
            />
          ))}
        </View>
      </FormRow>
      <FormRow
        ref={whenRow}
        icon="time-outline"
        label="When"
        value={<RowValue>{props.whenLabel}</RowValue>}
        accessibilityValue={props.whenLabel}
        open={openRow === 'when'}
        onPress={() => onToggle('when')}
        onContentLayout={() => onReveal(whenRow)}
        disabled={rights.lockedRest}
      >
        <WhenPanel value={props.when} onChange={props.onWhen} onPicked={onClose} />
      </FormRow>
      <FormRow
        icon="people-outline"
        label="Split"
        value={
          <RowValue color={props.splitNeedsLook ? colors.negative : undefined}>{props.splitValue}</RowValue>
        }
        accessibilityValue={[props.splitValue, props.splitProblem].filter(Boolean).join(', ')}
        onPress={props.onSplit}
        disabled={rights.lockedRest}
      />
    </FormRows>
  );
}

function CategoryValue({ category, categoryAuto, categoryPending }: DetailRowsProps) {
  if (categoryPending) return <Skeleton width={88} height={barHeight('bodyStrong')} tone={0.1} />;
  return (
    <Row style={{ gap: space[2], flexShrink: 1 }}>
      {categoryAuto && <AutoTag />}
      <RowValue>{category.label}</RowValue>
    </Row>
  );
}
