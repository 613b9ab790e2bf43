import { newAppUser } from '@/core/testing';
import { localTest } from '../../../local/local-test';
import { outbox } from '../../../local/testing';
import { requestEmailChange } from './email-data';

localTest.each([
  ['request', 0],
  ['answer', 1],
])('when the %s gets lost, codes that have gone out count as sent', async (lost, mails) => {
  const { email } = await newAppUser('Ada');
  const wanted = `new.${email}`;
  // The client prints every request that it loses.
  jest.spyOn(console, 'error').mockImplementation(() => {});
  const real = globalThis.fetch;
  jest.spyOn(globalThis, 'fetch').mockImplementation(async (input, init) => {
    if (init?.method !== 'PUT') return real(input, init);
    if (lost === 'answer') await real(input, init);
    throw new TypeError('Failed to fetch');
  });
  const isSent = await requestEmailChange(wanted).then(
    () => true,
    () => false,
  );
  jest.restoreAllMocks();
  expect(isSent).toBe(lost === 'answer');
  expect(await outbox('mailbox', wanted)).toHaveLength(mails);
});
