import { newAppUser, signInApp } from '@/core/testing';
import cases from '@/money/shared-cases.json';
import { localTest } from '../../../local/local-test';
import { newPerson, outbox, service } from '../../../local/testing';
import {
  fetchPendingEmailFriendIds,
  inviteToLedgerByEmail,
  isValidInviteEmail,
  ledgerEmailInviteErrorMessage,
} from './email-invitations';

// Without pushes, as in a browser.
jest.mock('@/platform/push', () => jest.requireActual('@/platform/push.web'));

test('an address may have blanks around it', () => {
  expect([' Dan@Example.com ', `${'a'.repeat(250)}@b.cd`, null].map(isValidInviteEmail)).toEqual([
    true,
    false,
    false,
  ]);
  for (const [address, fits] of Object.entries(cases.emails)) {
    expect([address, isValidInviteEmail(address)]).toEqual([address, fits]);
  }
});

test('whoever is invited by e-mail counts as invited until they answer', async () => {
  const ada = await newAppUser('Ada');
  const email = `dan.${Date.now()}@example.com`;
  const invite = await inviteToLedgerByEmail({ name: ' Dan ', email: ` ${email.toUpperCase()}` });
  expect(invite).toMatchObject({ state: 'invited', friend_id: expect.any(String) });
  expect(await fetchPendingEmailFriendIds()).toEqual(new Set([invite.friend_id]));

  const { data: row } = await ada.client.from('personal_friends').select('name').single();
  expect(row?.name).toBe('Dan');
  await service()
    .from('personal_invites')
    .update({ declined_at: new Date().toISOString() })
    .eq('id', invite.invite_id);
  expect(await fetchPendingEmailFriendIds()).toEqual(new Set());
});

localTest.each(['request', 'answer'])('one mail goes out when the %s for it gets lost', async (lost) => {
  await newAppUser('Ada');
  const email = `zoe.${Date.now()}@example.com`;
  const real = globalThis.fetch;
  let losses = 0;
  const network = jest.spyOn(globalThis, 'fetch').mockImplementation(async (input, init) => {
    const isFirst = String(input).includes('ledger-invite-email') && losses++ === 0;
    if (isFirst && lost === 'answer') await real(input, init);
    if (isFirst) throw new TypeError('Failed to fetch');
    return real(input, init);
  });
  await inviteToLedgerByEmail({ name: 'Zoe', email });
  network.mockRestore();
  expect(await outbox('mailbox', email)).toHaveLength(1);
});

test('refusals are said in words of their own', async () => {
  const ada = await signInApp(await newPerson('Ada'));
  const refusal = (name: string, email: string) =>
    inviteToLedgerByEmail({ name, email }).then(() => null, ledgerEmailInviteErrorMessage);
  expect(await refusal('Me', ada.email)).toBe('That’s your own email address.');
  expect(await refusal(' ', 'dan@example.com')).toBe('Add their name.');
  expect(await refusal('Dan', 'dan')).toBe('That doesn’t look like an email address.');
});
