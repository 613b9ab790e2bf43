-- Friends' ledgers and the bills split with friends: always Australian dollars.
--
-- A shared ledger is two rows of personal_friends that point at each other. An entry is stored once, on its
-- writer's row, from the writer's point of view; the other side reads it mirrored. private.ledger_lines is the
-- one place that knows how.

create table public.personal_friends (
  id uuid primary key default gen_random_uuid(),
  owner_id uuid not null references public.profiles (id),
  name text not null check (char_length(name) between 1 and 60),
  note text check (char_length(note) <= 140),
  avatar_path text,
  linked_user_id uuid,
  linked_friend_id uuid,
  unlinked_user_id uuid,
  unlinked_at timestamptz,
  muted_at timestamptz,
  created_at timestamptz not null default now(),
  check ((linked_user_id is null) = (linked_friend_id is null)),
  check (avatar_path like owner_id::text || '/%' and avatar_path !~ '[.][.]|//' and char_length(avatar_path) <= 300)
);

create table public.personal_splits (
  id uuid primary key default gen_random_uuid(),
  owner_id uuid not null references public.profiles (id),
  description text not null check (char_length(description) between 1 and 120),
  total numeric(12, 2) not null check (total > 0 and total <= 99999999.99),
  my_share numeric(12, 2) not null default 0 check (my_share >= 0),
  extra numeric(12, 2) not null default 0 check (abs(extra) <= 99999999.99),
  spent_on date not null,
  split_mode text check (split_mode in ('equal', 'shares', 'exact', 'itemised')),
  paid_by_friend_id uuid,
  photo_path text,
  created_at timestamptz not null default now(),
  client_key uuid,
  check (photo_path like owner_id::text || '/%' and photo_path !~ '[.][.]|//' and char_length(photo_path) <= 300)
);

create table public.personal_split_shares (
  id bigint generated always as identity primary key,
  split_id uuid not null references public.personal_splits (id) on delete cascade,
  friend_id uuid references public.personal_friends (id) on delete cascade,
  user_id uuid,
  display_name text,
  avatar_url text,
  amount numeric(12, 2) not null check (amount > 0),
  weight numeric(6, 2),
  created_at timestamptz not null default now()
);

create table public.personal_split_items (
  id bigint generated always as identity primary key,
  split_id uuid not null references public.personal_splits (id) on delete cascade,
  position integer not null,
  name text not null check (char_length(name) <= 80),
  price numeric(12, 2) not null check (abs(price) <= 99999999.99),
  quantity numeric(10, 3),
  unit_price numeric(12, 2),
  unit text check (char_length(unit) <= 20),
  for_owner boolean not null default false,
  friend_ids uuid[] not null default '{}',
  user_ids uuid[],
  user_units numeric[]
);

create table public.personal_entries (
  id uuid primary key default gen_random_uuid(),
  owner_id uuid not null references public.profiles (id),
  friend_id uuid not null references public.personal_friends (id) on delete cascade,
  kind text not null check (kind in ('they_owe', 'i_owe', 'they_paid', 'i_paid')),
  amount numeric(12, 2) not null,
  note text check (char_length(note) <= 140),
  occurred_on date not null,
  photo_path text,
  method text check (method in ('cash', 'bank_transfer', 'other')),
  settlement_transfer_id uuid references public.settlement_transfers (id) on delete set null,
  split_id uuid references public.personal_splits (id) on delete cascade,
  created_at timestamptz not null default now(),
  carry boolean not null default false,
  -- A carried balance is a sum, and may be larger than any one line.
  check (amount > 0 and (carry or amount <= 99999999.99)),
  check (photo_path like owner_id::text || '/%' and photo_path !~ '[.][.]|//' and char_length(photo_path) <= 300)
);

create table public.personal_invites (
  id uuid primary key default gen_random_uuid(),
  from_friend uuid not null references public.personal_friends (id) on delete cascade,
  from_user uuid not null references public.profiles (id),
  to_user uuid references public.profiles (id),
  to_email text check (char_length(to_email) <= 254),
  accepted_at timestamptz,
  declined_at timestamptz,
  expires_at timestamptz not null,
  created_at timestamptz not null default now(),
  emailed_at timestamptz
);

-- The codes lie apart from the invitations, so that no read of the app can show them.
alter table private.friend_codes
  add foreign key (invite_id) references public.personal_invites (id) on delete cascade;

-- The rows it names may be deleted while the other side still reads the record: no foreign keys.
create table public.personal_unlinks (
  id uuid primary key default gen_random_uuid(),
  actor_friend_id uuid not null,
  other_friend_id uuid not null,
  created_at timestamptz not null default now(),
  history jsonb not null,
  actor_user uuid not null,
  other_user uuid not null,
  reason text not null default 'unlinked' check (reason in ('unlinked', 'blocked', 'account_deleted'))
);

create table public.ledger_reminders (
  id uuid primary key default gen_random_uuid(),
  from_user uuid not null references public.profiles (id),
  to_user uuid not null references public.profiles (id),
  created_at timestamptz not null default now(),
  amount_cents bigint not null
);

create unique index on public.personal_friends (owner_id, linked_user_id) where linked_user_id is not null;
create index on public.personal_friends (owner_id, created_at);
create index on public.personal_friends (linked_friend_id) where linked_friend_id is not null;
create index on public.personal_friends (unlinked_user_id) where unlinked_user_id is not null;

create unique index on public.personal_splits (owner_id, client_key) where client_key is not null;
create index on public.personal_splits (owner_id, spent_on desc);
create index on public.personal_splits (photo_path) where photo_path is not null;

create index on public.personal_split_shares (split_id);
create index on public.personal_split_shares (user_id);
create index on public.personal_split_shares (friend_id);
create index on public.personal_split_items (split_id, position);

create unique index on public.personal_entries (settlement_transfer_id) where settlement_transfer_id is not null;
create unique index on public.personal_entries (split_id, friend_id) where split_id is not null;
create index on public.personal_entries (friend_id, occurred_on desc, created_at desc, id desc)
  include (kind, amount, carry, owner_id);
create index on public.personal_entries (owner_id);
create index on public.personal_entries (photo_path) where photo_path is not null;

create index on public.personal_invites (from_user);
create index on public.personal_invites (from_friend);
create index on public.personal_invites (to_user) where accepted_at is null and declined_at is null;
create index on public.personal_invites (to_email) where accepted_at is null and declined_at is null;

create index on public.personal_unlinks (actor_user);
create index on public.personal_unlinks (other_user);
create index on public.personal_unlinks (actor_friend_id);
create index on public.personal_unlinks (other_friend_id);

create index on public.ledger_reminders (from_user, to_user, created_at desc);
create index on public.ledger_reminders (to_user);

-- Who may see and write

alter table public.personal_friends enable row level security;
alter table public.personal_splits enable row level security;
alter table public.personal_split_shares enable row level security;
alter table public.personal_split_items enable row level security;
alter table public.personal_entries enable row level security;
alter table public.personal_invites enable row level security;
alter table public.personal_unlinks enable row level security;
alter table public.ledger_reminders enable row level security;

grant select on
  public.personal_friends, public.personal_splits, public.personal_split_shares, public.personal_split_items,
  public.personal_entries, public.personal_invites, public.personal_unlinks, public.ledger_reminders
to authenticated;
grant delete on public.personal_friends, public.personal_splits, public.personal_entries to authenticated;
grant insert (owner_id, name, note, avatar_path), update (avatar_path, muted_at)
on public.personal_friends to authenticated;
grant update (photo_path) on public.personal_splits to authenticated;
grant
  insert (id, owner_id, friend_id, kind, amount, note, occurred_on, photo_path, method),
  update (friend_id, kind, amount, note, occurred_on, photo_path, method)
on public.personal_entries to authenticated;

create policy "see" on public.personal_friends for select to authenticated
  using (owner_id = (select auth.uid()));
create policy "add" on public.personal_friends for insert to authenticated
  with check (owner_id = (select auth.uid()));
create policy "change" on public.personal_friends for update to authenticated
  using (owner_id = (select auth.uid()));
create policy "remove" on public.personal_friends for delete to authenticated
  using (owner_id = (select auth.uid()));

-- Both sides see a shared entry; that only its writer changes it is the guard's word, so that the other side meets
-- a refusal and not silence.
create policy "see" on public.personal_entries for select to authenticated
  using (
    friend_id = any ((select private.my_ledger_rows())::uuid[]) and (owner_id = (select auth.uid()) or not carry)
  );
create policy "add" on public.personal_entries for insert to authenticated
  with check (
    owner_id = (select auth.uid())
    and exists (
      select from public.personal_friends friend where friend.id = friend_id and friend.owner_id = (select auth.uid())
    )
  );
create policy "change" on public.personal_entries for update to authenticated
  using (
    friend_id = any ((select private.my_ledger_rows())::uuid[]) and (owner_id = (select auth.uid()) or not carry)
  )
  with check (
    owner_id = (select auth.uid())
    and exists (
      select from public.personal_friends friend where friend.id = friend_id and friend.owner_id = (select auth.uid())
    )
  );
create policy "remove" on public.personal_entries for delete to authenticated
  using (
    friend_id = any ((select private.my_ledger_rows())::uuid[]) and (owner_id = (select auth.uid()) or not carry)
  );

create policy "see" on public.personal_splits for select to authenticated
  using (id = any ((select private.my_split_ids())::uuid[]));
create policy "change" on public.personal_splits for update to authenticated
  using (id = any ((select private.my_split_ids())::uuid[]))
  with check (owner_id = (select auth.uid()));
create policy "remove" on public.personal_splits for delete to authenticated
  using (id = any ((select private.my_split_ids())::uuid[]));
create policy "see" on public.personal_split_shares for select to authenticated
  using (split_id = any ((select private.my_split_ids())::uuid[]));
create policy "see" on public.personal_split_items for select to authenticated
  using (split_id = any ((select private.my_split_ids())::uuid[]));

create policy "see" on public.personal_invites for select to authenticated
  using (from_user = (select auth.uid()));
create policy "see" on public.personal_unlinks for select to authenticated
  using (actor_user = (select auth.uid()) or other_user = (select auth.uid()));
create policy "see" on public.ledger_reminders for select to authenticated
  using (from_user = (select auth.uid()) or to_user = (select auth.uid()));

-- Triggers

/* The sentence of each refusal, as phones show it. */
create function private.ledger_refusal(p_code text) returns text
language sql immutable set search_path = '' as $$
  select case p_code
    when 'PS001' then 'That split is not there any more.'
    when 'PS002' then 'The shares do not add up to the total.'
    when 'PS003' then 'One of these people is not in your ledger any more.'
    when 'PS004' then 'Leave at least one friend in.'
    when 'PS005' then 'That amount is not possible.'
    when 'PS006' then 'Say what it was.'
    when 'WF001' then 'That invitation is no longer there.'
    when 'WF002' then 'That invitation has expired. Ask them to send a new one.'
    when 'WF003' then 'That invitation has already been answered.'
    when 'WF004' then 'That is your own invitation — send it to the friend you want to split with.'
    when 'WF005' then 'You are already sharing a ledger with them.'
    when 'WF006' then 'They have left the house, so they can only be added by invitation now.'
    when 'WF007' then 'We could not find them on Hovi.'
    when 'WF008' then 'We could not find that ledger.'
    when 'WF009' then 'This ledger is already private.'
    when 'WF010' then 'This ledger was unlinked in the last day. Try again tomorrow.'
    when 'WF011' then 'Unlink this ledger before deleting it.'
    when 'WF012' then 'A carried-over balance can’t be changed. Delete it to write it off.'
    when 'WF013' then 'That doesn’t look like an email address.'
    when 'WF014' then 'Add their name.'
    when 'WF015' then 'Undo the IOU in its settle-up.'
    when 'WF016' then 'Undo or edit the split instead.'
    when 'WR001' then 'You already reminded them today.'
    when 'WR002' then 'They don’t owe you anything right now.'
    when 'WR003' then 'You can’t remind them.'
  end
$$;

create function private.refuse_ledger(p_code text) returns void
language plpgsql set search_path = '' as $$
begin
  raise exception using errcode = p_code, message = private.ledger_refusal(p_code);
end $$;

create function private.guard_personal_friend() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if old.linked_user_id is not null then
    perform private.refuse_ledger('WF011');
  end if;
  return old;
end $$;

create function private.guard_personal_entry() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if old.owner_id <> auth.uid() then
    raise exception using errcode = '42501', message = 'Only the person who wrote this can change it.';
  elsif old.split_id is not null then
    perform private.refuse_ledger('WF016');
  elsif exists (
    select from public.settlement_transfers where id = old.settlement_transfer_id and status = 'iou'
  ) then
    perform private.refuse_ledger('WF015');
  elsif old.carry and tg_op = 'UPDATE' then
    perform private.refuse_ledger('WF012');
  end if;
  return case when tg_op = 'DELETE' then old else new end;
end $$;

create function private.guard_personal_split() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if old.owner_id <> auth.uid() then
    raise exception using errcode = '42501', message = 'Only the person who made this split can undo it.';
  end if;
  return old;
end $$;

create function private.tell_personal_entry() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if exists (select from public.personal_friends where id = new.friend_id and linked_user_id is not null) then
    perform private.emit('friend.entry', new.id, null, new.owner_id);
  end if;
  return null;
end $$;

create trigger clean before insert or update on public.personal_friends
  for each row execute function private.clean('name', 'note?');
create trigger clean before insert or update on public.personal_splits
  for each row execute function private.clean('description');
create trigger clean before insert or update on public.personal_entries
  for each row execute function private.clean('note?');

create trigger guard before delete on public.personal_friends
  for each row when (current_user = 'authenticated') execute function private.guard_personal_friend();
create trigger guard before update or delete on public.personal_entries
  for each row when (current_user = 'authenticated') execute function private.guard_personal_entry();
create trigger guard before delete on public.personal_splits
  for each row when (current_user = 'authenticated') execute function private.guard_personal_split();

create trigger tell after insert on public.personal_entries
  for each row when (current_user = 'authenticated') execute function private.tell_personal_entry();

create trigger file_gone after update of avatar_path or delete on public.personal_friends
  for each row execute function private.file_gone('personal', 'avatar_path');
create trigger file_gone after update of photo_path or delete on public.personal_splits
  for each row execute function private.file_gone('personal', 'photo_path');
create trigger file_gone after update of photo_path or delete on public.personal_entries
  for each row execute function private.file_gone('personal', 'photo_path');
