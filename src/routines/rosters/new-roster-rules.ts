import { addDays, shortDate } from '@/money/dates';
import { toggleIn } from '@/money/expense-filter';
import { DEFAULT_ROSTER_ICON, ROSTER_ICONS, type RosterKind } from '@/ui/icons/roster-icons';
import type { Cadence, NewRosterInput, RosterMode } from './roster-data';
import { anchorFor, mondayOf } from './roster-dates';

/** A roster as it is being made. What belongs to the mode that is not chosen is kept, but not saved. */
export type RosterDraft = {
  name: string;
  icon: RosterKind;
  mode: RosterMode;
  cadence: Cadence;
  /** The order of the turns. */
  order: readonly string[];
  /** Each person's days, in their order. */
  assignments: Readonly<Record<string, number[]>>;
};

export const EMPTY_DRAFT: RosterDraft = {
  name: '',
  icon: DEFAULT_ROSTER_ICON,
  mode: 'rotation',
  cadence: 'weekly',
  order: [],
  assignments: {},
};

/** A kind of chore brings its name; "something else" takes only such a name away again. */
export function withKind(draft: RosterDraft, icon: RosterKind): RosterDraft {
  if (icon !== 'general') {
    return { ...draft, icon, name: ROSTER_ICONS.find(({ key }) => key === icon)?.label ?? draft.name };
  }
  const isKindName = ROSTER_ICONS.some(({ label }) => label === draft.name);
  return { ...draft, icon, name: isKindName ? '' : draft.name };
}

export const withPersonToggled = (draft: RosterDraft, id: string): RosterDraft => ({
  ...draft,
  order: toggleIn(draft.order, id),
});

export function withDayToggled(draft: RosterDraft, id: string, day: number): RosterDraft {
  const next = toggleIn(draft.assignments[id] ?? [], day).sort();
  return { ...draft, assignments: { ...draft.assignments, [id]: next } };
}

/** The order with one person moved to another place. */
export function withMoved(order: readonly string[], from: number, to: number): string[] {
  const rest = order.filter((_, place) => place !== from);
  return [...rest.slice(0, to), ...order.slice(from, from + 1), ...rest.slice(to)];
}

export const hasPeople = ({ mode, order, assignments }: RosterDraft): boolean =>
  mode === 'rotation' ? order.length > 0 : Object.values(assignments).some((days) => days.length > 0);

export function rosterInput(draft: RosterDraft, houseId: string, today: string): NewRosterInput {
  const fixedDays = draft.mode === 'weekdays';
  return {
    houseId,
    name: draft.name.trim(),
    icon: draft.icon,
    mode: draft.mode,
    cadence: fixedDays ? 'weekly' : draft.cadence,
    weekdayAssignments: fixedDays ? { ...draft.assignments } : {},
    rotation: fixedDays ? [] : [...draft.order],
    anchorDate: fixedDays ? today : anchorFor(draft.cadence, today),
  };
}

const MOST_TURNS = 5;

/** The turns that come first, one more than there are people, so that it shows who follows the last. */
export function firstTurns({ order, cadence }: RosterDraft, today: string): { id: string; label: string }[] {
  const count = order.length && Math.min(order.length + 1, MOST_TURNS);
  return Array.from({ length: count }, (_, turn) => ({
    id: order[turn % order.length] ?? '',
    label: turnStart(cadence, turn, today),
  }));
}

function turnStart(cadence: Cadence, turn: number, today: string): string {
  const weeksOn = (weeks: number) => shortDate(addDays(mondayOf(today), 7 * weeks));
  switch (cadence) {
    case 'weekly':
      return turn === 0 ? 'This week' : `Week of ${weeksOn(turn)}`;
    case 'fortnightly':
      return turn === 0 ? 'This fortnight' : `From ${weeksOn(2 * turn)}`;
    case 'monthly': {
      const [year = 0, month = 1] = today.split('-').map(Number);
      return new Date(year, month - 1 + turn, 1).toLocaleDateString('en-AU', { month: 'long' });
    }
    default:
      return ['Today', 'Tomorrow'][turn] ?? shortDate(addDays(today, turn));
  }
}
