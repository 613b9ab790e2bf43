import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import type { NameOf } from '@/money/person-labels';
import type { ReceiptParseItem } from '../records';
import { linesFromRead } from './by-item';
import { editedLine, type LineTexts, lacksName, NO_TEXTS, textsOf } from './edit-line';
import { type DrawnRows, drawnRows, type ItemOrder, itemDisplayOrder, movedRows } from './line-order';
import {
  assigneesOf,
  isDeleted,
  type LineState,
  linesAtTable,
  setUnits,
  toggleOwner,
  unitsOf,
  wholeLine,
} from './line-state';
import { NO_MEASURE } from './measures';
import { isAdjustmentLine, isBlankLine, type ReceiptLine, reviewItemName } from './receipt-line';

/** The last removal, for taking it back. */
type RemovedNote = { key: number; idx: number; name: string };

type Options = {
  /** The lines to begin with; asked once. */
  initial?: () => ReceiptLine[];
  /** Who can own a line: it comes off everybody else. */
  table?: readonly string[];
  /** By which people are put in order. */
  sortName: NameOf;
  meId?: string | null;
  /** A row was opened or closed. */
  onOpenRow?: () => void;
};

export type ReceiptLinesState = {
  /** The same list for as long as no line changes. */
  items: readonly ReceiptLine[];
  setItems: (next: ReceiptLine[] | ((items: readonly ReceiptLine[]) => ReceiptLine[])) => void;
  itemOrder: ItemOrder;
  /** The rows that moved when a line last changed hands. `key` counts these moves. */
  moveHint: { key: number; uids: readonly number[] };
  expandedIdx: number | null;
  setExpandedIdx: (idx: number | null) => void;
  showRemoved: boolean;
  setShowRemoved: (show: boolean) => void;
  toast: RemovedNote | null;
  setToast: (toast: RemovedNote | null) => void;
  editingIdx: number | null;
  editing: boolean;
  editName: string;
  setEditName: (text: string) => void;
  editPrice: string;
  /** A minus makes it a discount. */
  setEditPrice: (text: string) => void;
  editIsDiscount: boolean;
  setEditIsDiscount: (isDiscount: boolean) => void;
  editQty: string;
  setEditQty: (text: string) => void;
  /** The open row shows how many pieces everybody takes. */
  byUnit: boolean;
  removedCount: number;
  keptCount: number;
  closeRows: () => void;
  fromRead: (lines: readonly ReceiptParseItem[]) => void;
  /** "shared", or somebody's id, which goes onto the line or comes off it. */
  setItemOwner: (idx: number, who: string) => void;
  stepUnits: (idx: number, userId: string, delta: number) => void;
  switchByUnit: (idx: number, on: boolean) => void;
  toggleOpen: (idx: number) => void;
  startEdit: (idx: number) => void;
  commitEdit: () => void;
  cancelEdit: () => void;
  addItem: () => void;
  deleteItem: (idx: number) => void;
  restoreItem: (idx: number) => void;
};

/** The lines of a receipt, typed or read, with whose they are and which one is being looked at. */
export function useReceiptLines({ initial, table, sortName, meId, onOpenRow }: Options): ReceiptLinesState {
  const [held, setItems] = useState<readonly ReceiptLine[]>(() => initial?.() ?? []);
  const tableKey = table?.join();
  const atTable = useCallback(
    (lines: readonly ReceiptLine[]) =>
      tableKey === undefined ? lines : linesAtTable(lines, tableKey.split(',')),
    [tableKey],
  );
  const items = useMemo(() => atTable(held), [held, atTable]);
  const [expandedIdx, setExpandedIdx] = useState<number | null>(null);
  const [showRemoved, setShowRemoved] = useState(false);
  const [toast, setToast] = useState<RemovedNote | null>(null);
  const [editingIdx, setEditingIdx] = useState<number | null>(null);
  const [texts, setTexts] = useState<LineTexts>(NO_TEXTS);
  const [byUnit, setByUnit] = useState(false);

  const lastUid = useRef<number | null>(null);
  const nextUid = () => {
    lastUid.current = 1 + (lastUid.current ?? Math.max(-1, ...items.map(({ uid }) => uid)) + 1);
    return lastUid.current;
  };

  const itemOrder = useMemo(
    () =>
      itemDisplayOrder(
        items.map(({ state }) => state),
        sortName,
        showRemoved,
        meId,
        items.map(isAdjustmentLine),
      ),
    [items, sortName, showRemoved, meId],
  );
  const moveHint = useMoveHint(items, itemOrder);

  const changeLine = (idx: number, change: (line: ReceiptLine) => ReceiptLine) =>
    setItems((held) => {
      const lines = atTable(held);
      const line = lines[idx];
      const next = line && change(line);
      return next === line ? lines : lines.map((other, index) => (index === idx && next ? next : other));
    });
  const changeState = (idx: number, change: (state: LineState, quantity: number | null) => LineState) =>
    changeLine(idx, (line) => {
      const state = change(line.state, line.quantity);
      return state === line.state ? line : { ...line, state };
    });

  /** A new line that was left empty goes with its panel. It is the last one, so that all others keep their places. */
  const dropBlank = () =>
    setItems((lines) => (lines.some(isBlankLine) ? lines.filter((line) => !isBlankLine(line)) : lines));

  const removedCount = items.filter(({ state }) => isDeleted(state)).length;
  return {
    items,
    setItems,
    itemOrder,
    moveHint,
    expandedIdx,
    setExpandedIdx,
    showRemoved,
    setShowRemoved,
    toast,
    setToast,
    editingIdx,
    editing: editingIdx !== null,
    editName: texts.name,
    setEditName: (name) => setTexts((now) => ({ ...now, name })),
    editPrice: texts.price,
    setEditPrice: (text) =>
      setTexts((now) => ({
        ...now,
        price: text.replace('-', ''),
        isDiscount: now.isDiscount || text.startsWith('-'),
      })),
    editIsDiscount: texts.isDiscount,
    setEditIsDiscount: (isDiscount) => setTexts((now) => ({ ...now, isDiscount })),
    editQty: texts.quantity,
    setEditQty: (quantity) => setTexts((now) => ({ ...now, quantity })),
    byUnit,
    removedCount,
    keptCount: items.length - removedCount,

    closeRows() {
      dropBlank();
      setEditingIdx(null);
      setExpandedIdx(null);
      setTexts(NO_TEXTS);
    },

    fromRead(lines) {
      setItems(linesFromRead(lines, nextUid));
      // Its "Undo" would bring back another line now.
      setToast(null);
    },

    setItemOwner(idx, who) {
      changeState(idx, (state) => (who === 'shared' ? who : toggleOwner(state, who)));
      setExpandedIdx(null);
    },

    stepUnits(idx, userId, delta) {
      changeState(idx, (state, quantity) => {
        if (!quantity) return state;
        const units = unitsOf(state)?.[assigneesOf(state).indexOf(userId)] ?? 0;
        return setUnits(state, userId, units + delta, quantity);
      });
    },

    switchByUnit(idx, on) {
      setByUnit(on);
      changeState(idx, (state, quantity) => {
        const owners = assigneesOf(state);
        if (!on) return wholeLine(state);
        if (unitsOf(state) || owners.length === 0 || !quantity) return state;
        return owners.length > quantity ? 'shared' : { assigned: owners, units: owners.map(() => 1) };
      });
    },

    toggleOpen(idx) {
      const opens = expandedIdx !== idx;
      const line = items[idx];
      setExpandedIdx(opens ? idx : null);
      setByUnit(opens && !!line && unitsOf(line.state) !== null);
      onOpenRow?.();
    },

    startEdit(idx) {
      const line = items[idx];
      if (!line) return;
      dropBlank();
      setTexts(textsOf(line));
      setEditingIdx(idx);
    },

    commitEdit() {
      const edited = editingIdx === null ? undefined : items[editingIdx];
      if (editingIdx === null || (edited && lacksName(edited, texts))) return;
      changeLine(editingIdx, (line) => editedLine(line, texts));
      dropBlank();
      setEditingIdx(null);
    },

    cancelEdit() {
      setEditingIdx(null);
      dropBlank();
    },

    addItem() {
      const line = blankLine(nextUid());
      setItems((lines) => [...lines, line]);
      setTexts(NO_TEXTS);
      setEditingIdx(items.length);
      setExpandedIdx(null);
      onOpenRow?.();
    },

    deleteItem(idx) {
      const line = items[idx];
      if (!line) return;
      changeLine(idx, (now) => ({ ...now, state: 'deleted', removedFrom: now.state }));
      setExpandedIdx(null);
      setShowRemoved(false);
      setToast({ key: Date.now(), idx, name: reviewItemName(line) });
    },

    restoreItem(idx) {
      changeLine(idx, (line) =>
        isDeleted(line.state)
          ? { ...line, state: line.removedFrom ?? 'shared', removedFrom: undefined }
          : line,
      );
    },
  };
}

/** A line that somebody takes jumps to their other lines: this tells the rows that did, so that they can show it. */
function useMoveHint(items: readonly ReceiptLine[], order: ItemOrder) {
  const [hint, setHint] = useState<ReceiptLinesState['moveHint']>({ key: 0, uids: [] });
  const before = useRef<DrawnRows | null>(null);
  useEffect(() => {
    const rows = drawnRows(
      items.map(({ uid }) => uid),
      items.map(({ state }) => state),
      [...order.assigned, ...order.rest, ...order.adjustments],
    );
    const { changed, moved } = movedRows(before.current ?? rows, rows);
    before.current = rows;
    if (changed) setHint(({ key }) => ({ key: key + 1, uids: moved }));
  }, [items, order]);
  return hint;
}

const blankLine = (uid: number): ReceiptLine => ({
  uid,
  name: '',
  price: 0,
  basePrice: 0,
  ...NO_MEASURE,
  voided: false,
  adjustments: [],
  state: 'shared',
  added: true,
});
