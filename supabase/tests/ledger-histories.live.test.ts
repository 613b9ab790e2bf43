// Random lives of two friends whose ledgers are shared and parted again and again: after every step each one's balance
// must be what happened between them. A history that fails names its seed; HOVI_SEED=<seed> runs that one alone.

import { Dice, NothingToDo } from '../../local/dice';
import { ask, moveIn, today } from '../../local/household';
import { newPerson, service, type TestPerson } from '../../local/testing';

const STEPS = 30;
const SEEDS = process.env.HOVI_SEED ? [Number(process.env.HOVI_SEED)] : [1, 2, 3, 4, 5, 6];

type Row = { id: string; linked_user_id: string | null; unlinked_at: string | null };
type Invited = { invite_id: string; friend_id: string; state: string };
type Bill = { id: string; owner: number; cents: number };

class Friends {
  /** What the second owes the first, as far as both know. */
  shared = 0;
  /** What only one of them knows, in their own view. */
  notes: { owner: number; row: string; cents: number }[] = [];
  /** Bills changed while apart, in the first one's view: the other hears of it once they share again. */
  unheard = [0, 0];
  bills: Bill[] = [];

  constructor(
    readonly people: TestPerson[],
    readonly dice: Dice,
    /** Either of them links the two without asking the other. */
    readonly housemates: boolean,
  ) {}

  /** The rows of one for the other, the latest first. */
  async rows(owner: number): Promise<Row[]> {
    const { data } = await this.people[owner]!.client.from('personal_friends')
      .select()
      .order('unlinked_at', { ascending: false, nullsFirst: true });
    return data as Row[];
  }
  /** The row that both know, or knew last. */
  async commonRow(owner: number): Promise<Row | undefined> {
    return (await this.rows(owner)).find((row) => row.linked_user_id ?? row.unlinked_at);
  }
  async sharedRow(owner: number): Promise<Row | undefined> {
    return (await this.rows(owner)).find((row) => row.linked_user_id);
  }
  async note(owner: number, row: string, kind: string, cents: number): Promise<void> {
    const { id: owner_id, client } = this.people[owner]!;
    const entry = { owner_id, friend_id: row, kind, amount: cents / 100, occurred_on: today() };
    const { error } = await client.from('personal_entries').insert(entry);
    if (error) throw error;
  }
  /** Who has just parted can't share again at once. */
  async waitADay(): Promise<void> {
    const ids = this.people.map(({ id }) => id);
    await service().from('personal_unlinks').update({ created_at: '2026-01-01' }).in('actor_user', ids);
  }
  know(owner: number, cents: number): void {
    this.shared += owner === 0 ? cents : -cents;
  }
  async billChanged({ owner, cents }: Bill, now: number): Promise<void> {
    const change = owner === 0 ? now - cents : cents - now;
    if (await this.sharedRow(owner)) this.shared += change;
    else this.unheard[owner]! += change;
  }

  async check(): Promise<void> {
    const totals = this.people.map(async (person) =>
      (await ask<{ cents: number }[]>(person, 'personal_ledger_summary', {})).reduce(
        (sum, { cents }) => sum + cents,
        0,
      ),
    );
    const known = [this.shared + this.unheard[0]!, -this.shared - this.unheard[1]!];
    for (const { owner, cents } of this.notes) known[owner]! += cents;
    expect(await Promise.all(totals)).toEqual(known.map((cents) => cents + 0));
  }
}

const cents = (dice: Dice) => 1 + dice.below(5000);

const saveBill = (person: TestPerson, friend: string, owed: number, p_split: string | null) =>
  ask<string>(person, 'save_personal_split', {
    p_split,
    p_description: 'Pizza',
    p_total: (owed + 500) / 100,
    p_spent_on: today(),
    p_paid_by: null,
    p_mode: 'exact',
    p_shares: [
      { friend_id: null, amount: 5 },
      { friend_id: friend, amount: owed / 100 },
    ],
  });

/** Money goes from one to the other. While they are apart, each notes it alone. */
async function notedByBoth(friends: Friends, dice: Dice, given: string, taken: string): Promise<void> {
  const giver = dice.below(2);
  const [from, to] = [await friends.commonRow(giver), await friends.commonRow(1 - giver)];
  if (!from || !to) throw new NothingToDo();
  const amount = cents(dice);
  await friends.note(giver, from.id, given, amount);
  if (!from.linked_user_id) await friends.note(1 - giver, to.id, taken, amount);
  friends.know(giver, amount);
}

const happenings: Record<string, (friends: Friends, dice: Dice) => Promise<void>> = {
  async share(friends, dice) {
    if (await friends.sharedRow(0)) throw new NothingToDo();
    await friends.waitADay();
    const asker = dice.below(2);
    const [person, other] = [friends.people[asker]!, friends.people[1 - asker]!];
    const rows = await friends.rows(asker);
    if (rows.length > 0 && dice.chance(50)) {
      const p_code = await ask(person, 'create_friend_invite', { p_friend: dice.one(rows).id });
      await ask(other, 'accept_friend_invite', { p_code });
    } else {
      const args = { p_user: other.id, p_adopt: dice.one([null, ...rows])?.id };
      const { state, invite_id } = await ask<Invited>(person, 'add_friend_by_account', args);
      if (state === 'invited') {
        await ask(other, 'respond_ledger_invite', { p_invite: invite_id, p_accept: true });
      }
    }
    // Private are the rows shared earlier, and no others: what was offered is in the shared one.
    const apart = (await Promise.all([friends.rows(0), friends.rows(1)]))
      .flat()
      .filter((row) => !row.linked_user_id);
    expect(apart.filter((row) => !row.unlinked_at)).toEqual([]);
    const isApart = ({ row }: { row: string }) => apart.some(({ id }) => id === row);
    for (const note of friends.notes) if (!isApart(note)) friends.know(note.owner, note.cents);
    friends.notes = friends.notes.filter(isApart);
    friends.shared += friends.unheard[0]! + friends.unheard[1]!;
    friends.unheard = [0, 0];
  },
  async inviteByMail(friends, dice) {
    if (friends.housemates || (await friends.sharedRow(0))) throw new NothingToDo();
    await friends.waitADay();
    const owner = dice.below(2);
    const [person, other] = [friends.people[owner]!, friends.people[1 - owner]!];
    // Two who invite each other would share at once.
    if ((await ask<object[]>(person, 'my_ledger_invites', {})).length > 0) throw new NothingToDo();
    const args = { p_name: 'Pal', p_email: other.email };
    const { friend_id } = await ask<Invited>(person, 'invite_to_ledger_by_email', args);
    const amount = cents(dice);
    await friends.note(owner, friend_id, 'they_owe', amount);
    friends.notes.push({ owner, row: friend_id, cents: amount });
  },
  async part(friends, dice) {
    const owner = dice.below(2);
    const row = dice.one([await friends.sharedRow(owner)].filter((shared) => shared !== undefined));
    await ask(friends.people[owner]!, 'unlink_ledger', { p_friend: row.id });
  },
  pay: (friends, dice) => notedByBoth(friends, dice, 'i_paid', 'they_paid'),
  lendAndBorrow: (friends, dice) => notedByBoth(friends, dice, 'they_owe', 'i_owe'),
  async lend(friends, dice) {
    const owner = dice.below(2);
    const row = (await friends.sharedRow(owner)) ?? dice.one(await friends.rows(owner));
    const amount = cents(dice);
    await friends.note(owner, row.id, 'they_owe', amount);
    if (row.linked_user_id) friends.know(owner, amount);
    else friends.notes.push({ owner, row: row.id, cents: amount });
  },
  async bill(friends, dice) {
    const owner = dice.below(2);
    const row = dice.one([await friends.sharedRow(owner)].filter((shared) => shared !== undefined));
    const bill = { owner, cents: cents(dice), id: '' };
    bill.id = await saveBill(friends.people[owner]!, row.id, bill.cents, null);
    friends.know(owner, bill.cents);
    friends.bills.push(bill);
  },
  async changeBill(friends, dice) {
    const bill = dice.one(friends.bills);
    const person = friends.people[bill.owner]!;
    const share = person.client.from('personal_split_shares').select('friend_id').eq('split_id', bill.id);
    const { data } = await share.not('friend_id', 'is', null).single();
    const now = cents(dice);
    await saveBill(person, data!.friend_id, now, bill.id);
    await friends.billChanged(bill, now);
    bill.cents = now;
  },
  async undoBill(friends, dice) {
    const bill = dice.one(friends.bills);
    await friends.people[bill.owner]!.client.from('personal_splits').delete().eq('id', bill.id);
    await friends.billChanged(bill, 0);
    friends.bills = friends.bills.filter((other) => other !== bill);
  },
};

test.each(SEEDS)('the ledgers of friends %i stay right', async (seed) => {
  const dice = new Dice(seed);
  const people = await Promise.all([newPerson('Ada'), newPerson('Ben')]);
  const friends = new Friends(people, dice, seed % 2 === 0);
  if (friends.housemates) await moveIn(people);
  const diary: string[] = [];
  while (diary.length < STEPS) {
    const name = dice.one(['share', 'share', 'part', ...Object.keys(happenings)]);
    try {
      await happenings[name]!(friends, dice);
    } catch (error) {
      if (error instanceof NothingToDo) continue;
      throw new Error(`Seed ${seed}: ${name} failed after ${diary.join(', ')}`, { cause: error });
    }
    diary.push(name);
    try {
      await friends.check();
    } catch (error) {
      (error as Error).message = `Seed ${seed}, after ${diary.join(', ')}:\n${(error as Error).message}`;
      throw error;
    }
  }
});
