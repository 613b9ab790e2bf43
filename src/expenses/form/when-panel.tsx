import { useRef } from 'react';
import type { PurchaseMoment } from '@/money/purchase-moment';
import { PaidAtField } from './paid-at-field';

type WhenPanelProps = {
  value: PurchaseMoment<string>;
  onChange: (moment: PurchaseMoment<string>) => void;
  /** The member is done here. */
  onPicked: () => void;
};

/** What the "When" row unfolds. A pick ends it, but moving one time to another leaves it open to look at. */
export function WhenPanel({ value, onChange, onPicked }: WhenPanelProps) {
  const dateOpen = useRef(false);
  // Some choosers report the day before they close: then their closing ends it, if it follows at once.
  const closesNow = useRef(false);

  function change(moment: PurchaseMoment<string>): void {
    onChange(moment);
    const movedTime = moment.date === value.date && value.time !== null && moment.time !== value.time;
    if (movedTime) return;
    if (!dateOpen.current) {
      onPicked();
      return;
    }
    closesNow.current = true;
    queueMicrotask(() => {
      closesNow.current = false;
    });
  }

  return (
    <PaidAtField
      label="When was it paid"
      value={value}
      onChange={change}
      onDateOpenChange={(open) => {
        dateOpen.current = open;
        if (!open && closesNow.current) onPicked();
      }}
    />
  );
}
