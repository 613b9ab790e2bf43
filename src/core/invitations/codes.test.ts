import {
  friendInviteUrl,
  friendJoinErrorMessage,
  ledgerInviteErrorMessage,
  normaliseFriendCode,
} from './friend-codes';
import {
  codeFieldValue,
  inviteCodeFromText,
  inviteExpired,
  inviteExpiresIn,
  joinUrl,
  normaliseInviteCode,
  noteWorkingCode,
} from './join-codes';

jest.mock('@/core/settings', () => ({ settings: { webOrigin: 'https://hovi.example/' } }));

test.each([
  [' k7f3a9 ', 'K7F3A9'],
  ['AB12CD34', 'AB12CD34'],
  ['AB12CD3', null],
  ['AB12CD345', null],
  ['AB-2CD', null],
  [null, null],
])('the join code in %j is %j', (text, code) => {
  expect(normaliseInviteCode(text)).toBe(code);
});

test.each([
  [' k7f3a9 ', 'K7F3A9'],
  [joinUrl(' k7f3a9'), 'K7F3A9'],
  ['Join us: https://hovi.example/join/AB12CD34 before Friday', 'AB12CD34'],
  ['hovi.example/join/k7f3a9?from=qr', 'K7F3A9'],
  ['(www.hovi.example/join/k7f3a9/', 'K7F3A9'],
  ['HTTPS://HOVI.EXAMPLE/JOIN/K7F3A9', 'K7F3A9'],
  ['Open hovi://join/k7f3a9 now', 'K7F3A9'],
  ['https://app.hovi.example/join/k7f3a9', null],
  ['hovixexample/join/k7f3a9', null],
  ['https://hovi.example/join/k7f3a9.', null],
  [joinUrl('AB12CD3'), null],
  ['xhovi://join/k7f3a9', null],
  ['https://example.com/join/k7f3a9', null],
  ['', null],
])('the invitation in %j is %j', (text, code) => {
  expect(inviteCodeFromText(text)).toBe(code);
});

test.each([
  [joinUrl('k7f3a9'), { code: 'K7F3A9', notOurs: false }],
  ['https://example.com/k7f3a9', { code: '', notOurs: true }],
  ['k7-f3 a9', { code: 'K7F3A9', notOurs: false }],
  ['k7f', { code: 'K7F', notOurs: false }],
  ['abcdef123456', { code: 'ABCDEF12', notOurs: false }],
])('a code field shows %j as %j', (text, shown) => {
  expect(codeFieldValue(text)).toEqual(shown);
});

describe('the time that a code has left', () => {
  beforeEach(() => jest.useFakeTimers({ now: new Date('2026-03-01T12:00:00Z') }));
  afterEach(() => jest.useRealTimers());

  test.each([
    [30, '1 minute'],
    [59.5 * 60, '59 minutes'],
    [60 * 60, '1 hour'],
    [90 * 60, '1 hour'],
    [24 * 3600 - 60, '23 hours'],
    [0, null],
    [null, null],
  ])('%j seconds: %j', (seconds, words) => {
    const expiry = seconds === null ? null : new Date(Date.now() + seconds * 1000).toISOString();
    const group = { invite_code_expires_at: expiry };
    expect(inviteExpiresIn(group)).toBe(words);
    expect(inviteExpired(group)).toBe(words === null);
  });

  test('a phone that is a day ahead takes the backend’s word that a code works', () => {
    const [made, ended] = [1000, 500].map((ago) => new Date(Date.now() - ago).toISOString()) as [
      string,
      string,
    ];
    expect(inviteExpired({ invite_code_expires_at: made })).toBe(true);
    noteWorkingCode(made);
    expect(inviteExpired({ invite_code_expires_at: made })).toBe(false);
    // Somebody was removed since, which ends the code.
    expect(inviteExpired({ invite_code_expires_at: ended })).toBe(true);
  });
});

test.each([
  [' ab12cd34 ', 'AB12CD34'],
  ['AB12CD3G', null],
  ['AB12CD3', null],
  ['AB12CD345', null],
  ['AB12CD', null],
])('the code of a friend in %j is %j', (text, code) => {
  expect(normaliseFriendCode(text)).toBe(code);
});

test('invitations of friends and to ledgers differ where their lives do', () => {
  expect(friendInviteUrl('ab12cd34')).toBe('https://hovi.example/friend-invite/AB12CD34');
  expect(friendJoinErrorMessage({ code: 'WF002' })).toContain('7 days');
  expect(ledgerInviteErrorMessage({ code: 'WF002' })).toContain('14 days');
});
