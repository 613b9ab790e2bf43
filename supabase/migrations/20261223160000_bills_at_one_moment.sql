-- Bills that change while their friends' ledgers do.

-- Whoever shares a bill with a line in their shared ledger may see it, receipt lines by account included.
create or replace function private.show_splits(p_friend uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  touched uuid[];
begin
  update public.personal_split_shares share
  set user_id = account.id, avatar_url = account.avatar_url, display_name = coalesce(account.name, share.display_name)
  from public.personal_friends friend left join public.profiles account on account.id = friend.linked_user_id
  where friend.id = p_friend and share.friend_id = friend.id and (
    account.id is null and share.user_id is not null or exists (
      select from public.personal_entries entry where entry.split_id = share.split_id and entry.friend_id = friend.id
    )
  );
  touched := array(select split_id from public.personal_split_shares where friend_id = p_friend);
  update public.personal_split_items item
  set user_ids = private.accounts_of(item.split_id, item.friend_ids)
  where split_id = any (touched);
end $$;

-- Makes two private ledgers of a shared one: what both saw is kept as a record, each side goes on with the balance.
create or replace function private.unlink_row(
  p_row uuid, p_reason text default 'unlinked', p_today date default private.local_day()
) returns uuid
language plpgsql security definer set search_path = '' as $$
declare
  mine public.personal_friends;
  theirs public.personal_friends;
  balance bigint;
  saved jsonb;
  record uuid;
begin
  perform from public.personal_friends
  where id = p_row or linked_friend_id = p_row order by id for update;
  select * into mine from public.personal_friends where id = p_row;
  select * into theirs from public.personal_friends where id = mine.linked_friend_id;
  if theirs.id is null then
    return null; -- the other side has just done it
  end if;

  -- A line that is just being changed counts in the balance as it stands in the saved history.
  perform from public.personal_entries where friend_id in (mine.id, theirs.id) for update;
  select coalesce(sum(cents), 0) into balance from private.ledger_lines(mine.id) where not carry;
  -- At once what private.show_splits would do: a row changed twice asks for its bill, which somebody may be deleting.
  update public.personal_split_shares share set carried = entry.amount, user_id = null, avatar_url = null
  from public.personal_entries entry
  where entry.friend_id in (mine.id, theirs.id) and entry.split_id = share.split_id
    and entry.friend_id = share.friend_id and entry.kind = 'they_owe';
  with gone as (
    delete from public.personal_entries where friend_id in (mine.id, theirs.id) and not carry returning *
  )
  select coalesce(jsonb_agg(
    jsonb_build_object(
      'owner_id', gone.owner_id, 'kind', gone.kind, 'amount', gone.amount, 'occurred_on', gone.occurred_on,
      'note', gone.note, 'split', split.description
    ) order by gone.occurred_on desc, gone.created_at desc, gone.id desc
  ), '[]') into saved
  from gone left join public.personal_splits split on split.id = gone.split_id;

  insert into public.personal_entries (owner_id, friend_id, kind, amount, occurred_on, carry, note)
  select side.owner_id, side.id, case when side.cents > 0 then 'they_owe' else 'i_owe' end, abs(side.cents) / 100.0,
    p_today, true, 'Carried-over balance'
  from (values (mine.owner_id, mine.id, balance), (theirs.owner_id, theirs.id, -balance)) side (owner_id, id, cents)
  where side.cents <> 0;

  update public.personal_friends
  set unlinked_user_id = linked_user_id, unlinked_at = now(), linked_user_id = null, linked_friend_id = null
  where id in (mine.id, theirs.id);
  perform private.show_splits(mine.id), private.show_splits(theirs.id);

  insert into public.personal_unlinks (actor_friend_id, other_friend_id, history, actor_user, other_user, reason)
  values (mine.id, theirs.id, saved, mine.owner_id, theirs.owner_id, p_reason)
  returning id into record;
  perform private.emit('ledger.unlinked', record, null, mine.owner_id, jsonb_build_object('reason', p_reason));
  return record;
end $$;

-- Stores a new split, or replaces one: `p_split` names it, or the phone's key of a save whose answer was lost. Without
-- shares only its words and day change, and what everybody owes stays.
create or replace function private.save_personal_split(
  p_split uuid, p_description text, p_total numeric, p_spent_on date, p_paid_by uuid, p_mode text, p_shares jsonb,
  p_items jsonb, p_extra numeric, p_key uuid
) returns uuid
language plpgsql security definer set search_path = '' as $$
declare
  me constant uuid := private.me();
  total_cents constant bigint := round(p_total * 100);
  people uuid[]; -- friends, with null for the caller
  friends uuid[];
  cents bigint[];
  weights numeric[];
  own_cents bigint;
  saved uuid := p_split;
  is_new boolean := false;
  stored public.personal_splits;
  carried jsonb; -- cents by friend that went into a balance carried over: these friends get no line of their own
  forgiven jsonb;
  now_carried jsonb;
begin
  if p_split is not null and p_shares is null then
    update public.personal_splits set description = p_description, spent_on = p_spent_on
    where id = p_split and owner_id = me and total = p_total;
    if not found then
      perform private.refuse_ledger('PS001');
    end if;
    update public.personal_entries set occurred_on = p_spent_on where split_id = p_split;
    return p_split;
  end if;
  select array_agg(friend_id order by place), array_agg(friend_id order by place) filter (where friend_id is not null),
    array_agg(round(amount * 100)::bigint order by place), array_agg(weight order by place),
    coalesce(sum(round(amount * 100)) filter (where friend_id is null), 0)
  into people, friends, cents, weights, own_cents
  from rows from (jsonb_to_recordset(p_shares) as (friend_id uuid, amount numeric, weight numeric))
    with ordinality as share (friend_id, amount, weight, place);

  if p_split is not null and not exists (select from public.personal_splits where id = p_split and owner_id = me) then
    perform private.refuse_ledger('PS001');
  elsif (select sum(part) from unnest(cents) part) is distinct from total_cents then
    perform private.refuse_ledger('PS002');
  elsif (select count(distinct coalesce(person, me)) from unnest(people) person) < cardinality(people) or exists (
    select from unnest(friends || p_paid_by || array(
      select jsonb_array_elements_text(item -> 'friend_ids')::uuid
      from jsonb_array_elements(coalesce(p_items, '[]')) item
    )) person
    where person is not null and person not in (select id from public.personal_friends where owner_id = me)
  ) or exists (
    -- A form that was open while the two shared their ledgers anew still names the row that stayed private.
    select from public.personal_friends old join public.personal_friends shared
      on shared.owner_id = me and shared.linked_user_id = old.unlinked_user_id
    where old.id = any (friends) and not exists (
      select from public.personal_split_shares where split_id = p_split and friend_id = old.id
    )
  ) then
    perform private.refuse_ledger('PS003');
  elsif friends is null then
    perform private.refuse_ledger('PS004');
  elsif 0 >= any (cents) or total_cents > 9999999999 then
    perform private.refuse_ledger('PS005');
  elsif coalesce(private.trimmed(p_description), '') = '' then
    perform private.refuse_ledger('PS006');
  end if;

  if p_split is null then
    insert into public.personal_splits (owner_id, client_key, description, total, spent_on)
    values (me, p_key, p_description, p_total, p_spent_on)
    on conflict (owner_id, client_key) where client_key is not null do nothing
    returning id into saved;
    is_new := found;
    if not is_new then
      select id into saved from public.personal_splits where owner_id = me and client_key = p_key;
    end if;
  end if;
  select * into stored from public.personal_splits where id = saved for update;
  if stored.id is null then
    perform private.refuse_ledger('PS001'); -- it has just been deleted
  end if;
  perform private.hold_ledgers(saved, friends || p_paid_by || stored.paid_by_friend_id);
  select coalesce(jsonb_object_agg(friend_id, part.cents), '{}') into carried from private.carried_parts(stored) part;
  select coalesce(jsonb_object_agg(friend_id, share.forgiven), '{}') into forgiven
  from public.personal_split_shares share where split_id = saved and share.forgiven > 0;
  select coalesce(jsonb_object_agg(friend, case
    when p_paid_by is null then greatest(0, coalesce(cents[array_position(people, friend::uuid)], 0)
      - coalesce((forgiven ->> friend)::numeric * 100, 0))::bigint
    when p_paid_by = friend::uuid then -own_cents
    else 0
  end), '{}') into now_carried
  from jsonb_object_keys(carried) friend;
  perform private.correct_carried(stored, friend::uuid, (now_carried ->> friend)::bigint - before::bigint)
  from jsonb_each_text(carried) one (friend, before)
  where exists (select from public.personal_friends where id = friend::uuid);
  update public.personal_splits
  set description = p_description, total = p_total, my_share = own_cents / 100.0,
    extra = coalesce(p_extra, 0), spent_on = p_spent_on, split_mode = p_mode, paid_by_friend_id = p_paid_by
  where id = saved;

  delete from public.personal_split_shares where split_id = saved;
  insert into public.personal_split_shares
    (split_id, friend_id, user_id, display_name, avatar_url, amount, weight, carried, forgiven)
  select saved, share.friend_id, account.id, coalesce(account.name, friend.name), account.avatar_url,
    share.cents / 100.0, share.weight,
    case when p_paid_by is null then coalesce((now_carried ->> share.friend_id::text)::bigint, 0) / 100.0 else 0 end,
    coalesce((forgiven ->> share.friend_id::text)::numeric, 0)
  from unnest(people, cents, weights) with ordinality as share (friend_id, cents, weight, place)
  left join public.personal_friends friend on friend.id = share.friend_id
  left join public.profiles account on account.id = case
    when share.friend_id is null then me
    when not carried ? share.friend_id::text then friend.linked_user_id
  end
  order by share.place;

  delete from public.personal_split_items where split_id = saved;
  insert into public.personal_split_items (
    split_id, position, name, price, quantity, unit_price, unit, for_owner, friend_ids, user_ids, user_units
  )
  select saved, place, left(coalesce(private.trimmed(name), ''), 80), price, quantity, unit_price, unit,
    coalesce(for_owner, false), coalesce(friend_ids, '{}'), private.accounts_of(saved, friend_ids), user_units
  from rows from (jsonb_to_recordset(coalesce(p_items, '[]')) as (
    name text, price numeric, quantity numeric, unit_price numeric, unit text, for_owner boolean, friend_ids uuid[],
    user_units numeric[]
  )) with ordinality as item
    (name, price, quantity, unit_price, unit, for_owner, friend_ids, user_units, place);

  -- The ledger: each friend owes their share, or the caller owes their own to the friend who paid.
  delete from public.personal_entries
  where split_id = saved and friend_id <> all (case
    when p_paid_by is null then friends when own_cents > 0 then array[p_paid_by] else '{}'
  end);
  insert into public.personal_entries (owner_id, friend_id, kind, amount, occurred_on, split_id)
  select me, friend_id, 'they_owe', share / 100.0, p_spent_on, saved
  from unnest(people, cents) owed (friend_id, share)
  where p_paid_by is null and friend_id is not null and not carried ? friend_id::text
  union all
  select me, p_paid_by, 'i_owe', own_cents / 100.0, p_spent_on, saved
  where p_paid_by is not null and own_cents > 0 and not carried ? p_paid_by::text
  on conflict (split_id, friend_id) where split_id is not null
  do update set kind = excluded.kind, amount = excluded.amount, occurred_on = excluded.occurred_on;

  if is_new then
    -- Each friend hears of their own share.
    perform private.emit('friend.split', saved, null, me, jsonb_build_object('friend', friend_id))
    from public.personal_split_shares
    where p_paid_by is null and split_id = saved and friend_id is not null and user_id is not null;
    -- Where a friend paid, they alone get something out of it.
    if p_paid_by is not null and own_cents > 0 then
      perform private.emit('friend.split', saved, null, me, jsonb_build_object('friend', p_paid_by));
    end if;
  end if;
  return saved;
end $$;
