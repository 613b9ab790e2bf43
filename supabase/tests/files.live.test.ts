/*
 * Runs against a live Supabase backend and checks who may upload, read and remove files in the
 * storage buckets, and when the cleanup jobs take files and rows away. The helpers turn storage
 * answers into a status code or a boolean, which the tests compare directly. Each test creates its
 * own people and group, acts through their clients, and uses the service client to run jobs,
 * backdate rows and look past access rules.
 */
import { randomUUID } from 'node:crypto';
import { ask, newHouse, newTrip, refusal, spend, today } from '../../local/household';
import { newPerson, service, type TestPerson } from '../../local/testing';

const JPEG = { contentType: 'image/jpeg' };
const files = ({ client }: Pick<TestPerson, 'client'>, bucket: string) => client.storage.from(bucket);

const upload = async (person: TestPerson, bucket: string, path: string) => {
  const { error } = await files(person, bucket).upload(path, new ArrayBuffer(8), JPEG);
  // The status code keeps a refusal (403) apart from a path already taken (409); null means the
  // upload went through.
  return error ? (error as unknown as { statusCode: string }).statusCode : null;
};
/**
 * Signing a link stands in for reading, so false covers both a hidden file and a missing one.
 */
const canRead = async (person: Pick<TestPerson, 'client'>, bucket: string, path: string) =>
  !(await files(person, bucket).createSignedUrl(path, 60)).error;
/** A refused removal answers no error; the file is just not among the removed ones. */
const remove = async (person: TestPerson, bucket: string, path: string) =>
  (await files(person, bucket).remove([path])).data?.length === 1;

const run = async (job: string) => {
  const { error } = await service().functions.invoke('jobs', { body: { job } });
  // invoke returns its error instead of throwing, so without this a failed job would only surface
  // as a puzzling expectation later.
  if (error) throw error;
};

test.each([
  ['receipts', (group: string) => `${group}/${randomUUID()}.jpg`, false],
  ['member-photos', (group: string, user: string) => `${group}/${user}/${randomUUID()}.jpg`, false],
  ['checklist', (group: string) => `${group}/${randomUUID()}/${randomUUID()}.jpg`, true],
])('%s belong to the group', async (bucket, pathOf, anybodyRemoves) => {
  const { id, people } = await newTrip('Ada', 'Ben', 'Cleo');
  const [ada, ben, cleo] = people;
  const eve = await newPerson('Eve');
  const path = pathOf(id, ada.id);
  // Eve tries while the path is still free, so her 403 cannot stem from a duplicate. Ben comes
  // after Ada's upload and gets 409.
  expect(await upload(eve, bucket, path)).toBe('403');
  expect(await upload(ada, bucket, path)).toBeNull();
  expect(await upload(ben, bucket, path)).toBe('409');
  expect([await canRead(ben, bucket, path), await canRead(eve, bucket, path)]).toEqual([true, false]);
  expect([await remove(eve, bucket, path), await remove(ben, bucket, path)]).toEqual([false, anybodyRemoves]);
  // Where Ben could remove the file it is already gone, and a second removal would count as false.
  if (!anybodyRemoves) expect(await remove(ada, bucket, path)).toBe(true);

  await ask(cleo, 'leave_trip', { p_group: id });
  // A fresh path under Cleo's own id leaves her lost membership as the reason for the refusal.
  expect(await upload(cleo, bucket, pathOf(id, cleo.id))).toBe('403');
});

test('a photo stays while a row names it, and goes by itself afterwards', async () => {
  const { id, people } = await newHouse('Ada', 'Ben');
  const [ada, ben] = people;
  const receipt = `${id}/${randomUUID()}.jpg`;
  await upload(ada, 'receipts', receipt);
  const expense = await spend(ada, id, { [ben.id]: 500 }, { receipt_path: receipt });
  expect(await remove(ada, 'receipts', receipt)).toBe(false);

  const seats = [1, 2].map(() => `${id}/${ada.id}/${randomUUID()}.jpg`);
  // One after the other, so that the second photo replaces the first and only the last path is
  // still named by a row.
  for (const p_path of seats) {
    await upload(ada, 'member-photos', p_path);
    await ask(ada, 'set_member_photo', { p_group: id, p_user: ada.id, p_path });
  }
  await run('trash');
  // Read as the service, so false means the file is gone and not merely hidden from a member.
  const kept = await Promise.all(seats.map((path) => canRead({ client: service() }, 'member-photos', path)));
  expect(kept).toEqual([false, true]);

  // A fresh soft delete survives the purge, so the row still names the receipt and trash must
  // leave it.
  await ask(ada, 'soft_delete_expenses', { p_ids: [expense] });
  await run('purge');
  await run('trash');
  expect(await canRead(ben, 'receipts', receipt)).toBe(true);
  // Backdated by 31 days, the row now falls to purge. That has to run before trash, which spares
  // files a row still names.
  const deleted_at = new Date(Date.now() - 31 * 86_400_000).toISOString();
  await service().from('expenses').update({ deleted_at }).eq('id', expense);
  await run('purge');
  await run('trash');
  expect(await canRead(ben, 'receipts', receipt)).toBe(false);
  expect((await service().from('expenses').select().eq('id', expense)).data).toEqual([]);
});

test('the proof of a payment is for both sides of a shared ledger, everything else for its owner', async () => {
  const { people } = await newHouse('Ada', 'Ben', 'Cleo');
  const [ada, ben, cleo] = people;
  const friend = await ask<string>(ada, 'link_housemate', { p_user: ben.id });
  const [proof, loose] = [1, 2].map(() => `${ada.id}/${randomUUID()}.jpg`) as [string, string];
  for (const path of [proof, loose]) expect(await upload(ada, 'personal', path)).toBeNull();
  const entry = { id: randomUUID(), owner_id: ada.id, friend_id: friend, kind: 'i_paid', amount: 5 };
  const written = ada.client
    .from('personal_entries')
    .insert({ ...entry, occurred_on: today(), photo_path: proof });
  expect(await refusal(written)).toBeNull();
  const readers = async (path: string) =>
    Promise.all([ada, ben, cleo].map((person) => canRead(person, 'personal', path)));
  // Columns are Ada, Ben and Cleo: the entry opens the proof to Ben as the linked friend, while
  // the loose file stays with Ada.
  expect([await readers(proof), await readers(loose)]).toEqual([
    [true, true, false],
    [true, false, false],
  ]);
  // Even the owner cannot remove the proof while the entry names it.
  expect([await remove(ada, 'personal', proof), await remove(ada, 'personal', loose)]).toEqual([false, true]);

  const report = `${ada.id}/${randomUUID()}.jpg`;
  // Ben gets 403 although the path is taken, so the foreign folder counts before the duplicate.
  expect([await upload(ada, 'scan-reports', report), await upload(ben, 'scan-reports', report)]).toEqual([
    null,
    '403',
  ]);
  // Uploading gives no right to read back, not even to the sender.
  expect(await canRead(ada, 'scan-reports', report)).toBe(false);
  const scan = {
    source: 'device',
    reason: 'corrected',
    lines: [],
    scanned: {},
    corrected: {},
    photo_path: report,
  };
  const reports = (person: TestPerson) => person.client.from('scan_reports');
  expect(
    await refusal(
      reports(ada)
        .insert({ ...scan, user_id: ada.id })
        .select('id')
        .single(),
    ),
  ).toBeNull();
  // Ben's row carries his own user id, so only the photo path in Ada's folder is out of place;
  // 42501 is the Postgres code for insufficient privilege.
  expect(await refusal(reports(ben).insert({ ...scan, user_id: ben.id }))).toBe('42501');
});

test('a group that everybody left half a year ago is cleared away whole', async () => {
  const { id, people } = await newHouse('Ada', 'Ben');
  const [ada, ben] = people;
  // Expenses on either side of a settlement give the purge linked rows to clear along with the
  // house.
  await spend(ada, id, { [ada.id]: 500 });
  await ask(ada, 'cut_settlement', { p_group: id, p_end: today(), p_transfers: [] });
  await spend(ada, id, { [ada.id]: 500 });
  for (const person of [ben, ada]) await ask(person, 'leave_house', { p_house: id });
  const exists = async () => (await service().from('houses').select('id').eq('id', id)).data!.length === 1;
  await run('purge');
  expect(await exists()).toBe(true);
  // 181 days back, for the departures and the creation date alike, so the house is not younger
  // than the leaving of its members.
  const long = new Date(Date.now() - 181 * 86_400_000).toISOString();
  await service().from('house_members').update({ left_at: long }).eq('house_id', id);
  await service().from('houses').update({ created_at: long }).eq('id', id);
  await run('purge');
  expect(await exists()).toBe(false);
});
