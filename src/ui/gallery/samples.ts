/*
 * Holds the sample expense and the sample faces that gallery sections draw. Both are built once,
 * when the module loads, so sections that import them share the same objects and must not change
 * them.
 */
import type { ActivityItem } from '@/money/activity-item';
import { namedFaces } from '../people';
import { PHOTO } from './photo';

/**
 * The amount is in whole cents, so 9360 is 93.60 AUD.
 */
export const EXPENSE: ActivityItem = {
  key: 'groceries',
  style: 'expense',
  badge: { icon: 'cart-outline', label: 'Groceries' },
  avatar: { id: 'priya', name: 'Priya', photoUrl: null },
  title: 'Saturday market',
  meta: [
    { label: 'Paid on', text: '7 Mar 2026' },
    { label: 'Split', text: 'Equal' },
  ],
  amount: { cents: 9360, currency: 'AUD' },
  dimmed: false,
};

/**
 * One entry is `you` and one has a picture; the others cover a very long name, an accent, a digit
 * and two names with the same first letter.
 */
export const FACES = namedFaces([
  { id: 'sam', name: 'Sam', imageUrl: null, you: true },
  { id: 'sue', name: 'Sue Harrow', imageUrl: PHOTO, you: false },
  { id: 'jonas', name: 'Jonas', imageUrl: null, you: false },
  { id: 'aroha', name: 'Aroha', imageUrl: null, you: false },
  { id: 'li', name: 'Li Wei', imageUrl: null, you: false },
  { id: 'max', name: 'Maximiliana Featherstonehaugh-Cholmondeley', imageUrl: null, you: false },
  { id: 'zoe', name: 'Zoë', imageUrl: null, you: false },
  { id: 'kofi', name: 'Kofi', imageUrl: null, you: false },
  { id: 'room', name: 'Room 4', imageUrl: null, you: false },
]);
