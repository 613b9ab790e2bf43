/*
 * Checks profileChanges with two tables, one for the typed fields and one for the address. Each
 * row lays its values over a stored profile and lists just the results it cares about.
 */
import type { PickedAddress } from '@/core/address';
import { fieldsOf, type ProfileFields, profileChanges } from './profile-rules';

/**
 * 1985 lies before 1990, the first year the helper's range accepts, so an untouched profile passes
 * only because a stored year is let through.
 */
const ada = { name: 'Ada', username: 'ada', arrived_year: 1985 };
const place = (placeId: string, formatted = 'Here') => ({ placeId, formatted }) as PickedAddress;

/**
 * The verdict stays null, so a username that differs from the stored one counts as not ok here.
 */
const changesOf = (typed: Partial<ProfileFields>, saved: PickedAddress | null = null, stored = ada) => {
  const fields = { ...fieldsOf(stored), ...typed };
  const check = { value: fields.username, verdict: null };
  return profileChanges(fields, stored, saved, check, (year) => year >= 1990 && year <= 2026);
};

test.each<[string, Partial<ProfileFields>, object]>([
  ['nothing, with a year from before anybody could choose it', {}, { any: false, yearOk: true }],
  ['spaces around the name', { name: ' Ada ' }, { any: false }],
  ['no name', { name: '  ' }, { any: true, nameOk: false }],
  ['an emptied username', { username: '' }, { any: false, username: null, usernameOk: true }],
  ['a username that is still being checked', { username: 'lovelace' }, { any: true, usernameOk: false }],
  ['no year', { arrived: '' }, { any: true, year: null, yearOk: true }],
  ['a year too early', { arrived: '1989' }, { any: true, yearOk: false }],
  ['a year to come', { arrived: '2027' }, { yearOk: false }],
])('changes %s', (_, typed, expected) => {
  expect(changesOf(typed)).toMatchObject(expected);
});

// With an id on either side the ids decide; without any, the trimmed texts do, so ' Here ' equals
// 'Here'.
test.each([
  ['the same place', place('a'), place('a', 'Written otherwise'), false],
  ['another place with the same text', place('a'), place('b'), true],
  ['a place that was saved without an id', place('a'), place(''), true],
  ['the same text, both without an id', place('', ' Here '), place(''), false],
  ['a first address', place('a'), null, true],
])('the address changes: %s', (_, address, saved, any) => {
  expect(changesOf({ address }, saved)).toMatchObject({ any, address: any ? address : null });
});
