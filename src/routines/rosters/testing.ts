import type { RosterRecord } from './roster-data';

/** Ada, Ben and Cleo take turns from a Monday on. */
export const weeklyBins: RosterRecord = {
  id: 'bins',
  house_id: 'house',
  name: 'Bins',
  icon: 'bins',
  mode: 'rotation',
  cadence: 'weekly',
  weekday_assignments: {},
  rotation: ['a', 'b', 'c'],
  anchor_date: '2026-03-02',
  active: true,
  created_at: '',
};
