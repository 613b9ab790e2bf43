// Random lives of houses and trips, in which some people stop using the app: after every step the books must be right,
// and in the end the others can go on with their lives. A history that fails names its seed; HOVI_SEED=<seed> runs that
// one alone, HOVI_HISTORIES=<count> runs more of them.

import { Dice, NothingToDo } from '../../local/dice';
import {
  ask,
  balances,
  expenseArgs,
  mark,
  moveIn,
  newHouse,
  newTrip,
  recalculate,
  refusal,
  type Settlement,
  type Shares,
  settle,
  splitsOf,
  type Transfer,
  today,
  travelTogether,
} from '../../local/household';
import { newPerson, service, type TestPerson } from '../../local/testing';

const STEPS = 50;
const SEEDS = process.env.HOVI_SEED
  ? [Number(process.env.HOVI_SEED)]
  : Array.from({ length: Number(process.env.HOVI_HISTORIES ?? 4) }, (_, place) => place + 1);

type Expense = {
  id: string;
  paid_by: string;
  amount: number;
  description: string;
  category: string;
  settlement_id: string | null;
  deleted_at: string | null;
  expense_splits: { user_id: string; amount: number }[];
};
type Member = {
  user_id: string;
  role: string;
  left_at: string | null;
  profiles: { is_placeholder: boolean; merged_into: string | null };
};
type Books = {
  expenses: Expense[];
  settlements: Settlement[];
  edits: { id: string; expenses: { paid_by: string } }[];
  members: Member[];
  /** Paid in a settle-up that was taken back. */
  kept: Transfer[];
  code: string;
};

const rows = async <T>(read: PromiseLike<{ data: unknown; error: Error | null }>): Promise<T[]> => {
  const { data, error } = await read;
  if (error) throw error;
  return data as T[];
};

class House {
  books!: Books;
  private readonly settledOnce = new Map<string, Expense>();
  /** Who does nothing any more. */
  readonly silent = new Set<string>();
  /** The open balances of those who have left, by when they did. */
  private left = new Map<string, number>();
  private readonly owner = service();

  constructor(
    readonly id: string,
    readonly isTrip: boolean,
    readonly people: TestPerson[],
    readonly dice: Dice,
  ) {}

  async read(): Promise<void> {
    const from = (table: string, columns: string) =>
      this.owner.from(table).select(columns).eq('house_id', this.id);
    const [expenses, settlements, edits, members, houses, kept] = await Promise.all([
      rows<Expense>(from('expenses', '*, expense_splits(user_id, amount)').order('created_at')),
      rows<Settlement>(from('settlements', '*, settlement_transfers(*)').order('created_at')),
      rows<Books['edits'][number]>(
        from('expense_edits', 'id, expenses(paid_by)').eq('status', 'pending').order('edited_at'),
      ),
      rows<Member>(from('house_members', '*, profiles(*)').order('id')),
      rows<{ invite_code: string }>(this.owner.from('houses').select('invite_code').eq('id', this.id)),
      rows<Transfer>(from('settlement_transfers', '*').is('settlement_id', null)),
    ]);
    this.books = { expenses, settlements, edits, members, kept, code: houses[0]!.invite_code };
  }

  /** Those in it who still do something. */
  get inside(): TestPerson[] {
    return this.living.filter(({ id }) => !this.silent.has(id));
  }
  get living(): TestPerson[] {
    const active = this.books.members.filter(({ left_at }) => !left_at).map(({ user_id }) => user_id);
    return this.people.filter(({ id }) => active.includes(id));
  }
  get organiser(): TestPerson {
    return this.person(
      this.books.members.find(({ role, left_at }) => role === 'admin' && !left_at)?.user_id ?? '',
    );
  }
  get seats(): string[] {
    return this.books.members
      .filter(({ left_at, profiles }) => !left_at && profiles.is_placeholder)
      .map(({ user_id }) => user_id);
  }
  get open(): Expense[] {
    return this.books.expenses.filter(({ deleted_at, settlement_id }) => !deleted_at && !settlement_id);
  }
  get transfers() {
    return this.books.settlements.flatMap((settlement) => settlement.settlement_transfers);
  }
  /** All the money that people really sent each other. */
  get paid(): Shares {
    const sums: Shares = {};
    for (const transfer of [...this.transfers, ...this.books.kept]) {
      if (!['paid', 'received'].includes(transfer.status)) continue;
      const between = `${transfer.from_user} ${transfer.to_user}`;
      sums[between] = (sums[between] ?? 0) + Math.round(transfer.amount * 100);
    }
    return sums;
  }
  get gone(): Member[] {
    return this.books.members.filter(({ left_at, profiles }) => left_at && !profiles.merged_into);
  }
  person(id: string): TestPerson {
    if (this.silent.has(id)) throw new NothingToDo();
    return this.people.find((person) => person.id === id) ?? this.dice.one(this.inside);
  }
  someShares(): Shares {
    const sharers = this.dice.some([...this.living.map(({ id }) => id), ...this.seats]);
    return Object.fromEntries(sharers.map((id) => [id, 1 + this.dice.below(3000)]));
  }
  /** The part of these shares that belongs to people who have left. */
  ofLeft(expense: Expense): Shares {
    const gone = this.gone.map(({ user_id }) => user_id);
    return Object.fromEntries(Object.entries(this.sharesOf(expense)).filter(([id]) => gone.includes(id)));
  }

  /** Who a claimed seat has become. */
  private now = (id: string) =>
    this.books.members.find(({ user_id }) => user_id === id)?.profiles.merged_into ?? id;

  private sharesOf(expense: Expense): Shares {
    const shares: Shares = {};
    for (const { user_id, amount } of expense.expense_splits) {
      const id = this.now(user_id);
      shares[id] = (shares[id] ?? 0) + Math.round(amount * 100);
    }
    return Object.fromEntries(Object.entries(shares).sort(([one], [other]) => (one < other ? -1 : 1)));
  }

  private balancesOf(expenses: Expense[]): Shares {
    const balance: Shares = {};
    for (const expense of expenses) {
      for (const [id, cents] of Object.entries(this.sharesOf(expense))) {
        balance[id] = (balance[id] ?? 0) - cents;
        balance[expense.paid_by] = (balance[expense.paid_by] ?? 0) + cents;
      }
    }
    return balance;
  }

  afterPaying(balance: Shares, transfers: Transfer[]): Shares {
    const left = { ...balance };
    for (const { from_user, to_user, amount } of transfers) {
      left[from_user] = (left[from_user] ?? 0) + Math.round(amount * 100);
      left[to_user] = (left[to_user] ?? 0) - Math.round(amount * 100);
    }
    return left;
  }

  /** Lets days go by: everything was that much longer ago. */
  async wait(days: number): Promise<void> {
    const earlier = (at: string) => new Date(Date.parse(at) - days * 86_400_000).toISOString();
    for (const [table, column] of [
      ['expenses', 'created_at'],
      ['settlements', 'created_at'],
      ['settlement_reopens', 'reopened_at'],
    ] as const) {
      const old = await rows<{ id: string; at: string }>(
        this.owner.from(table).select(`id, at:${column}`).eq('house_id', this.id),
      );
      await Promise.all(
        old.map(({ id, at }) =>
          written(
            this.owner
              .from(table)
              .update({ [column]: earlier(at) })
              .eq('id', id),
          ),
        ),
      );
    }
    await this.read();
  }

  async check(): Promise<void> {
    await this.read();
    const { expenses, settlements, members } = this.books;
    for (const expense of expenses) {
      const sum = Object.values(this.sharesOf(expense)).reduce((all, cents) => all + cents, 0);
      expect(['shares make the amount', sum]).toEqual([
        'shares make the amount',
        Math.round(expense.amount * 100),
      ]);
    }

    const asReadable = (expense: Expense) => ({
      settlement: expense.settlement_id,
      text: [expense.description, expense.category, expense.amount],
      payer: this.now(expense.paid_by),
      shares: this.sharesOf(expense),
    });
    for (const [id, before] of this.settledOnce) {
      const still = expenses.find((expense) => expense.id === id);
      if (!settlements.some((settlement) => settlement.id === before.settlement_id))
        this.settledOnce.delete(id);
      else expect(still && asReadable(still)).toEqual(asReadable(before));
    }
    for (const expense of expenses) {
      if (expense.settlement_id && !this.settledOnce.has(expense.id))
        this.settledOnce.set(expense.id, expense);
    }

    const unpaid = this.transfers.some(({ status }) => status === 'pending');
    expect(settlements.filter(({ status }) => status === 'open')).toHaveLength(unpaid ? 1 : 0);
    for (const settlement of settlements) {
      const { settlement_transfers: transfers } = settlement;
      const balance = this.balancesOf(
        expenses.filter(({ settlement_id }) => settlement_id === settlement.id),
      );
      const left = this.afterPaying(balance, transfers);
      expect(Object.values(left).filter((cents) => cents !== 0)).toEqual([]);
      if (settlement.status === 'open') expect(transfers.map(({ status }) => status)).toContain('pending');
    }
    const real = members.filter(({ left_at, profiles }) => !left_at && !profiles.is_placeholder);
    if (real.length === 0) return;
    expect(real.some(({ role }) => role === 'admin')).toBe(true);
    const told = await balances(this.living[0]!, this.id);
    expect(Object.values(told).reduce((sum, cents) => sum + cents, 0)).toBe(0);
    expect(told).toEqual(this.afterPaying(this.balancesOf(this.open), this.books.kept));
    this.checkWhoLeft(told);
    await this.checkBetween();
  }

  /** What others owe this person, as Home, the settle page and the ledger show it. */
  async readBy({ id, client }: TestPerson): Promise<Shares> {
    const [transfers, friends, sums] = await Promise.all([
      rows<Transfer>(client.from('settlement_transfers').select().eq('status', 'pending')),
      rows<{ id: string; person: string }>(client.from('personal_friends').select().eq('owner_id', id)),
      rows<{ friend_id: string; cents: number }>(client.rpc('personal_ledger_summary')),
    ]);
    const owed: Shares = {};
    const add = (other: string, cents: number) => {
      owed[other] = (owed[other] ?? 0) + cents;
    };
    for (const { from_user, to_user, amount } of transfers) {
      if (to_user === id) add(from_user, Math.round(amount * 100));
      if (from_user === id) add(to_user, -Math.round(amount * 100));
    }
    for (const { id: friend, person } of friends) {
      add(person, sums.find(({ friend_id }) => friend_id === friend)!.cents);
    }
    return owed;
  }

  /** Any two people read the same between them: what settle-ups still ask for, and what was put off. */
  private async checkBetween(): Promise<void> {
    const due = this.transfers.filter(({ status }) => status === 'iou' || status === 'pending');
    for (const one of this.people) {
      const read = await this.readBy(one);
      for (const other of this.people) {
        const owes = (from: string, to: string) =>
          centsOf(due.filter(({ from_user, to_user }) => from_user === from && to_user === to));
        const between = owes(other.id, one.id) - owes(one.id, other.id);
        expect([one.name, other.name, read[other.id] ?? 0]).toEqual([one.name, other.name, between]);
      }
    }
  }

  /** Nothing that happens later moves what somebody left with; a settle-up takes it out of the open period. */
  private checkWhoLeft(balance: Shares): void {
    const now = new Map(
      this.gone.map(({ user_id, left_at }) => [`${user_id} ${left_at}`, balance[user_id] ?? 0]),
    );
    for (const [key, cents] of now) {
      const before = this.left.get(key) ?? cents;
      expect([key, cents]).toEqual([key, cents === 0 ? 0 : before]);
    }
    this.left = now;
  }
}

const centsOf = (lines: { amount: number }[]) =>
  lines.reduce((sum, { amount }) => sum + Math.round(amount * 100), 0);

const change = (person: TestPerson, p_expense: string, p_proposal: object) =>
  ask(person, 'apply_expense_change', { p_expense, p_proposal });

const anotherSplit = (house: House, expense: Expense) => {
  const shares = { ...house.someShares(), ...house.ofLeft(expense) };
  const amount = Object.values(shares).reduce((sum, cents) => sum + cents, 0) / 100;
  return { patch: { amount, split_mode: 'selected' }, splits: splitsOf(shares) };
};

const written = async (write: PromiseLike<{ error: { code: string } | null }>) => {
  const { error } = await write;
  if (error) throw error;
};

/** Waits for all of them, also when one is refused. */
const together = async (...calls: Promise<unknown>[]) => {
  await Promise.allSettled(calls);
  return Promise.all(calls);
};

/** Makes a settle-up anew; no payment may be forgotten. */
async function anew(house: House, step: Promise<unknown>): Promise<void> {
  const before = house.paid;
  await step;
  await house.read();
  expect(house.paid).toEqual(before);
}

/** Somebody pays back what a person owes or is owed, as people do before one of them leaves. */
async function squareUp(house: House, dice: Dice, person: string): Promise<void> {
  const other = dice.one(house.inside.filter(({ id }) => id !== person));
  const { [person]: cents = 0 } = await balances(other, house.id);
  if (cents === 0) return;
  const [payer, sharer] = cents < 0 ? [person, other.id] : [other.id, person];
  await ask(other, 'create_expense', expenseArgs(house.id, payer, { [sharer]: Math.abs(cents) }));
}

/** What can happen in a house. Many steps are refused, which belongs to its life too. */
const happenings: Record<string, (house: House, dice: Dice) => Promise<unknown>> = {
  create: (house, dice) => {
    const payer = dice.one([...house.living.map(({ id }) => id), ...house.seats]);
    const fields =
      !house.isTrip && dice.chance(30)
        ? { split_mode: 'prorated', service_period_start: today(-30), service_period_end: today(-1) }
        : { split_mode: dice.one(['equal', 'selected', 'shares']) };
    const args = expenseArgs(house.id, payer, house.someShares(), fields);
    const author = dice.one(house.inside);
    const saves = dice.chance(20) ? [1, 2] : [1];
    return together(...saves.map(() => ask(author, 'create_expense', args)));
  },
  change: (house, dice) => {
    const expense = dice.one(house.open);
    const person = house.person(expense.paid_by);
    return change(
      person,
      expense.id,
      dice.chance(70) ? anotherSplit(house, expense) : { patch: { paid_by: dice.one(house.living).id } },
    );
  },
  changeSettled: (house, dice) => {
    const expense = dice.one(house.books.expenses.filter(({ settlement_id }) => settlement_id));
    return change(house.person(expense.paid_by), expense.id, anotherSplit(house, expense));
  },
  lateJoin: (house, dice) =>
    ask(dice.one(house.inside), 'add_late_joiner', {
      p_group: house.id,
      p_joiner: dice.one(house.living).id,
      p_expenses: house.open.map(({ id }) => id),
    }),
  answerLateJoin: (house, dice) =>
    ask(dice.one(house.inside), 'answer_late_join', {
      p_group: house.id,
      p_joiner: dice.one(house.living).id,
      p_approve: dice.chance(70),
    }),
  request: (house, dice) => {
    const asker = dice.one(house.inside);
    const expense = dice.one(house.open);
    return written(
      asker.client.from('expense_edits').insert({
        expense_id: expense.id,
        edited_by: asker.id,
        status: 'pending',
        proposal: dice.chance(20) ? { delete: true } : anotherSplit(house, expense),
      }),
    );
  },
  answer: (house, dice) => {
    const edit = dice.one(house.books.edits);
    const p_approve = dice.chance(70);
    return ask(house.person(edit.expenses.paid_by), 'resolve_expense_edit', { p_edit: edit.id, p_approve });
  },
  remove: (house, dice) => {
    const expense = dice.one(house.open);
    return ask(house.person(expense.paid_by), 'soft_delete_expenses', { p_ids: [expense.id] });
  },
  restore: (house, dice) => {
    const expense = dice.one(house.books.expenses.filter(({ deleted_at }) => deleted_at));
    return ask(house.person(expense.paid_by), 'restore_expenses', { p_ids: [expense.id] });
  },
  settle: (house, dice) => {
    const person = dice.one(house.inside);
    if (dice.chance(50)) return settle(person, house.id);
    // At the same moment somebody saves an expense, has to do with a payment, or settles too.
    const other = dice.one(house.inside);
    const meanwhile = dice.one(['create', 'pay', 'payLater', 'takeOver', 'settle']);
    const step = async () =>
      meanwhile === 'settle' ? settle(other, house.id) : happenings[meanwhile]!(house, dice);
    return together(
      settle(person, house.id),
      step().catch((error) => {
        if (!(error instanceof NothingToDo)) throw error;
      }),
    );
  },
  pay: (house, dice) => {
    const transfer = dice.one(house.transfers.filter(({ status }) => status === 'pending'));
    const [person, status] = dice.chance(50)
      ? [house.person(transfer.from_user), 'paid']
      : [house.person(transfer.to_user), 'received'];
    return written(mark(person, transfer, status));
  },
  payAll: (house) => {
    const pending = house.transfers.filter(
      ({ status, to_user }) => status === 'pending' && !house.silent.has(to_user),
    );
    return together(
      ...pending.map((transfer) => written(mark(house.person(transfer.to_user), transfer, 'received'))),
    );
  },
  contest: async (house, dice) => {
    const claims = house.transfers.filter(
      ({ status, from_user, paid_by, to_user }) =>
        status === 'paid' && paid_by === from_user && house.people.some(({ id }) => id === to_user),
    );
    const claim = dice.one(claims);
    const { data } = await mark(house.person(claim.to_user), claim, 'pending');
    expect(data).toMatchObject({ status: 'pending', flagged_by: claim.to_user });
  },
  takeBack: (house, dice) => {
    const transfer = dice.one(
      house.transfers.filter(({ status }) => status === 'paid' || status === 'received'),
    );
    const person = house.person(dice.chance(50) ? transfer.from_user : transfer.to_user);
    return written(mark(person, transfer, 'pending'));
  },
  payLater: (house, dice) => {
    const transfer = dice.one(house.transfers.filter(({ status }) => status === 'pending'));
    const part = dice.chance(50) ? 1 + dice.below(500) : null;
    return ask(house.person(transfer.from_user), 'move_transfer_to_iou', {
      p_transfer: transfer.id,
      p_now_cents: part,
      p_today: today(),
    });
  },
  takeOver: (house, dice) => {
    const transfer = dice.one(house.transfers.filter(({ status }) => status === 'pending'));
    return ask(house.person(transfer.to_user), 'move_transfer_to_ledger', {
      p_transfer: transfer.id,
      p_today: today(),
    });
  },
  fallSilent: async (house, dice) => {
    if (house.inside.length < 2) throw new NothingToDo();
    house.silent.add(dice.one(house.inside).id);
  },
  wait: (house, dice) => house.wait(1 + dice.below(20)),
  async part(house, dice) {
    const person = dice.one(house.inside);
    const friends = await rows<{ id: string }>(
      person.client
        .from('personal_friends')
        .select('id')
        .eq('owner_id', person.id)
        .not('linked_user_id', 'is', null),
    );
    return ask(person, 'unlink_ledger', { p_friend: dice.one(friends).id });
  },
  endIou: (house, dice) => {
    const transfer = dice.one(house.transfers.filter(({ status }) => status === 'iou'));
    const person = house.person(dice.chance(50) ? transfer.from_user : transfer.to_user);
    return ask(person, 'end_transfer_iou', { p_transfer: transfer.id });
  },
  reopen: (house, dice) => {
    const settlement = dice.chance(80) ? house.books.settlements.at(-1) : dice.one(house.books.settlements);
    const admin = dice.one(house.books.members.filter(({ role, left_at }) => role === 'admin' && !left_at));
    const p_settlement = settlement?.id ?? house.id;
    return anew(house, ask(house.person(admin.user_id), 'reopen_settlement', { p_settlement }));
  },
  async away(house, dice) {
    const person = dice.one(house.inside);
    const start = dice.below(40);
    await written(
      person.client.from('absences').insert({
        house_id: house.id,
        user_id: person.id,
        away_start: today(-start),
        away_end: today(-dice.below(start + 1)),
        created_by: person.id,
      }),
    );
    const { data } = await person.client
      .from('expenses')
      .select('id')
      .eq('split_mode', 'prorated')
      .is('settlement_id', null);
    return ask(person, 'resplit_by_days', { p_expense_ids: data!.map(({ id }) => id), p_subject: person.id });
  },
  seat: (house, dice) => {
    if (house.seats.length > 1) throw new NothingToDo();
    return ask(dice.one(house.inside), 'add_placeholder_member', { p_group: house.id, p_name: 'Friend' });
  },
  async claim(house, dice) {
    const p_profile = dice.one(house.seats);
    const { code } = await ask<{ code: string }>(dice.one(house.inside), 'create_claim_code', {
      p_group: house.id,
      p_profile,
    });
    return ask(dice.one(house.people), 'claim_placeholder', { p_code: code });
  },
  async leave(house, dice) {
    const person = dice.one(house.inside);
    await squareUp(house, dice, person.id);
    return ask(person, 'leave_house', { p_house: house.id });
  },
  async removeSeat(house, dice) {
    const p_profile = dice.one(house.seats);
    await squareUp(house, dice, p_profile);
    return ask(house.organiser, 'remove_placeholder', { p_group: house.id, p_profile });
  },
  moveOut: (house, dice) => {
    // Another house takes a person out of this one, money owed or not.
    if (house.inside.length < 3) throw new NothingToDo();
    return ask(dice.one(house.inside), 'join_house', { p_code: elsewhere });
  },
  join: (house, dice) => {
    const outside = house.people.filter(({ id }) => !house.living.some((person) => person.id === id));
    return ask(dice.one(outside), house.isTrip ? 'join_trip' : 'join_house', { p_code: house.books.code });
  },
};

/** What can happen on a trip besides. */
const onTrips: typeof happenings = {
  end: (trip) => ask(trip.organiser, 'end_trip', { p_group: trip.id }),
  goOn: (trip) => ask(trip.organiser, 'reopen_trip', { p_group: trip.id }),
  async leave(trip, dice) {
    const person = dice.one(trip.inside);
    await squareUp(trip, dice, person.id);
    return ask(person, 'leave_trip', { p_group: trip.id });
  },
  async recalculate(trip, dice) {
    dice.one(trip.books.settlements.filter(({ status }) => status === 'open'));
    return anew(trip, recalculate(trip.organiser, trip.id));
  },
};

/** After a month at most everybody can settle, leave and start anew, whoever else does nothing. */
async function goOn(house: House, person: TestPerson): Promise<void> {
  if (house.open.length > 0) {
    if (house.isTrip) await ask(person, 'end_trip', { p_group: house.id });
    await settle(person, house.id);
    await house.read();
  }
  const pending = house.transfers.filter(({ status }) => status === 'pending');
  for (const transfer of pending.filter(({ from_user }) => from_user === person.id)) {
    await written(mark(person, transfer, 'paid'));
  }
  // What a spot owes goes on waiting in the settle-up.
  const toCome = pending.filter(
    ({ from_user, to_user }) => to_user === person.id && !house.seats.includes(from_user),
  );
  const ledger = async () =>
    (await ask<{ cents: number }[]>(person, 'personal_ledger_summary', {})).reduce(
      (sum, { cents }) => sum + cents,
      0,
    );
  const before = await ledger();
  await (house.isTrip
    ? ask(person, 'leave_trip', { p_group: house.id })
    : ask(person, 'leave_house', { p_house: house.id }));
  expect(['still to come', (await ledger()) - before]).toEqual(['still to come', centsOf(toCome)]);
  await (house.isTrip ? travelTogether : moveIn)([person]);
}

let elsewhere: string;
beforeAll(async () => {
  const { id } = await newHouse('Elsewhere');
  const { data } = await service().from('houses').select('invite_code').eq('id', id).single();
  elsewhere = data!.invite_code;
});

test.each<[string, boolean, (ada: TestPerson, group: string) => Promise<unknown>]>([
  ['leaves the house', false, (ada, p_house) => ask(ada, 'leave_house', { p_house })],
  ['moves to another house', false, (ada) => ask(ada, 'join_house', { p_code: elsewhere })],
  ['leaves the trip', true, (ada, p_group) => ask(ada, 'leave_trip', { p_group })],
  ['recalculates the trip', true, recalculate],
])('what was paid is not asked for again when whoever gets the rest %s', async (_, isTrip, step) => {
  const { id, people } = await (isTrip ? newTrip : newHouse)('Ada', 'Ben', 'Cleo');
  const [ada, ben, cleo] = people;
  await ask(ada, 'create_expense', expenseArgs(id, ada.id, { [ben.id]: 1000, [cleo.id]: 1000 }));
  if (isTrip) await ask(ada, 'end_trip', { p_group: id });
  await settle(ada, id);
  const group = new House(id, isTrip, people, new Dice(1));
  await group.check();
  const from = (person: TestPerson) => group.transfers.find(({ from_user }) => from_user === person.id)!;
  await written(mark(cleo, from(cleo), 'paid'));
  const p_transfer = from(ben).id;
  await ask(ben, 'move_transfer_to_iou', { p_transfer, p_now_cents: 300, p_today: today() });
  await ask(ben, 'end_transfer_iou', { p_transfer });
  await step(ada, id);
  await group.check();
  expect([await group.readBy(ben), await group.readBy(cleo)]).toEqual([{ [ada.id]: -700 }, {}]);
});

test('a payment that is taken back after its receiver has left is in both ledgers', async () => {
  const { id, people } = await newHouse('Ada', 'Ben');
  const [ada, ben] = people;
  await ask(ada, 'create_expense', expenseArgs(id, ada.id, { [ben.id]: 1000 }));
  await settle(ada, id);
  const house = new House(id, false, people, new Dice(1));
  await house.read();
  await written(mark(ben, house.transfers[0]!, 'paid'));
  await ask(ada, 'leave_house', { p_house: id });
  await written(mark(ben, house.transfers[0]!, 'pending'));
  await house.check();
  expect(await house.readBy(ada)).toEqual({ [ben.id]: 1000 });
});

test('nobody whom money is due is removed from a trip', async () => {
  const { id, people } = await newTrip('Ada', 'Ben', 'Cleo');
  const [ada, ben, cleo] = people;
  await ask(ben, 'create_expense', expenseArgs(id, ben.id, { [cleo.id]: 1000 }));
  await ask(ada, 'end_trip', { p_group: id });
  await settle(ada, id);
  expect(await refusal(ask(ada, 'leave_trip', { p_group: id, p_user: ben.id }))).toBe('WT005');
});

test.each(SEEDS)('the books of group %i stay right, and nobody’s silence holds the others', async (seed) => {
  const dice = new Dice(seed);
  const isTrip = seed % 2 === 0;
  const { id, people } = await (isTrip ? newTrip : newHouse)('Ada', 'Ben', 'Cleo', 'Dan');
  const house = new House(id, isTrip, [...people, await newPerson('Eve')], dice);
  const possible = isTrip ? { ...happenings, ...onTrips } : happenings;
  const often = ['create', 'create', 'change', 'settle', 'pay', 'payLater', 'endIou'];
  await house.read();
  const diary: string[] = [];
  for (let step = 0; step < STEPS; ) {
    const name = dice.one([...often, ...Object.keys(possible)]);
    try {
      await possible[name]!(house, dice);
      diary.push(name);
    } catch (error) {
      if (error instanceof NothingToDo) continue;
      const { code } = error as { code?: string };
      if (!/^(W[A-Z]\d{3}|42501)$/.test(code ?? '')) {
        throw new Error(`Seed ${seed}, step ${step}: ${name} failed after ${diary.join(', ')}`, {
          cause: error,
        });
      }
      diary.push(`${name} (${code})`);
    }
    step += 1;
    try {
      await house.check();
    } catch (error) {
      (error as Error).message =
        `Seed ${seed}, step ${step}, after ${diary.join(', ')}:\n${(error as Error).message}`;
      throw error;
    }
  }
  await house.wait(30);
  for (const person of house.inside) {
    await goOn(house, person).catch((error) => {
      throw new Error(`Seed ${seed}: ${person.name} is held after ${diary.join(', ')}`, { cause: error });
    });
    await house.check();
  }
});
