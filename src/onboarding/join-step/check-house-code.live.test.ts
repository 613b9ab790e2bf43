import { randomUUID } from 'node:crypto';
import { fetchGroup } from '@/core/groups/groups';
import { createClaimCode } from '@/core/groups/placeholders';
import { newAppUser, signInApp } from '@/core/testing';
import { CODE_UNKNOWN } from '@/first-run/flow';
import { ask, newHouse } from '../../../local/household';
import { fetchCardExtras } from '../onboarding-data';
import { checkHouseCode } from './check-house-code';

test('a code leads to its house, to a spot in one, or to a sentence', async () => {
  const { id, people } = await newHouse('Ada', 'Ben');
  await signInApp(people[0]);
  const code = (await fetchGroup(id))!.invite_code!;
  const seat = await ask<{ id: string }>(people[0], 'add_placeholder_member', {
    p_group: id,
    p_name: 'Seat 3',
  });
  const claim = await createClaimCode(id, seat.id);
  expect(await checkHouseCode(code, id)).toMatchObject({
    kind: 'problem',
    message: 'That’s the code for the house you’re already in.',
  });

  await newAppUser('Kim');
  expect(await checkHouseCode(code, null)).toMatchObject({ kind: 'found', preview: { house_id: id } });
  expect(await fetchCardExtras(code)).toMatchObject({ people: 2, seats: 1, faces: [{}, {}] });
  expect(await checkHouseCode(claim.code, null)).toEqual({ kind: 'claim' });
  expect(await fetchCardExtras(claim.code)).toBeNull();
  const unknown = randomUUID().slice(0, 8).toUpperCase();
  expect(await checkHouseCode(unknown, null)).toEqual({ kind: 'problem', message: CODE_UNKNOWN });
});
