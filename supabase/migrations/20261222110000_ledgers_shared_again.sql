-- What two people noted alone, when they share a ledger again.

-- Takes an amount out of the payments that the row's owner noted: first those that the other one noted alike, then the
-- oldest.
create function private.drop_payments(p_friend uuid, p_amount numeric) returns void
language sql security definer set search_path = '' as $$
  with noted as (
    select entry.*, exists (
      select from public.personal_friends own
      join public.personal_friends theirs on theirs.owner_id = own.unlinked_user_id
        and theirs.unlinked_user_id = own.owner_id
      join public.personal_entries alike on alike.friend_id = theirs.id
      where own.id = p_friend and alike.kind = 'they_paid' and alike.amount = entry.amount
    ) as known
    from public.personal_entries entry where friend_id = p_friend and kind = 'i_paid'
  ), counted as (
    select id, amount, least(
      amount, p_amount - sum(amount) over (order by known desc, occurred_on, created_at, id) + amount
    ) as part
    from noted
  ), gone as (
    delete from public.personal_entries entry using counted where entry.id = counted.id and part = counted.amount
  )
  update public.personal_entries entry set amount = entry.amount - part
  from counted where entry.id = counted.id and part > 0 and part < counted.amount
$$;

create function private.add_balance(p_balances jsonb, p_friend uuid, p_amount numeric) returns jsonb
language sql immutable set search_path = '' as $$
  select case when p_friend is null then p_balances else p_balances || jsonb_build_object(
    p_friend, coalesce((p_balances ->> p_friend::text)::numeric, 0) + p_amount
  ) end
$$;

-- Two people who shared a ledger before each carried its balance on alone. Sharing again makes one line of the two that
-- both see: what the side that is owed still has. Where that side has written it off, nothing is left.
--
-- Each may have noted the payments made meanwhile, in either direction. They count once. A row that stays private keeps
-- its own notes, and a balance that makes up for the payments in it that now count in the shared ledger.
create function private.join_carried(p_one uuid, p_other uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  one constant uuid := (select owner_id from public.personal_friends where id = p_one);
  other constant uuid := (select owner_id from public.personal_friends where id = p_other);
  rows_of constant uuid[] := array(
    select id from public.personal_friends
    where id in (p_one, p_other) or linked_user_id is null
      and (owner_id = one and unlinked_user_id = other or owner_id = other and unlinked_user_id = one)
  );
  -- Both sides' rows since they parted last. What earlier partings left in other rows is made up for, and what somebody
  -- left with an earlier account stands in one row alone: it stays as it is.
  parted constant uuid[] := array(
    select id from public.personal_friends where id = any (rows_of) and unlinked_at = (
      select max(unlinked_at) from public.personal_friends friend
      where id = any (rows_of) and unlinked_user_id in (one, other)
        and exists (select from public.personal_unlinks where friend.id in (actor_friend_id, other_friend_id))
    )
  );
  day constant date := coalesce(
    (select max(occurred_on) from public.personal_entries where friend_id = any (parted) and carry), private.local_day()
  );
  most constant numeric := 99999999.99; -- of one line
  way record; -- one of them, who pays, and the other
  noted record;
  known numeric;
  settled numeric;
  made_up numeric;
  both_noted numeric;
  balances jsonb := '{}'; -- new ones by row, positive where its owner is owed
begin
  for way in
    select payer.id as payer, payer.id = pays as payer_shares,
      receiver.id as receiver, receiver.id = gets as receiver_shares, pays, gets
    from (values (p_one, p_other), (p_other, p_one)) side (pays, gets)
    left join public.personal_friends payer on payer.id = any (parted)
      and payer.owner_id = case pays when p_one then one else other end
    left join public.personal_friends receiver on receiver.id = any (parted)
      and receiver.owner_id = case gets when p_one then one else other end
  loop
    select coalesce(sum(amount) filter (where friend_id = way.payer and kind = 'i_paid'), 0) as paid,
      coalesce(sum(amount) filter (where friend_id = way.receiver and kind = 'they_paid'), 0) as received,
      coalesce(sum(amount) filter (where friend_id = way.payer and carry and kind = 'i_owe'), 0) as owing,
      coalesce(sum(amount) filter (where friend_id = way.receiver and carry and kind = 'they_owe'), 0) as owed
    into noted from public.personal_entries where friend_id in (way.payer, way.receiver);

    -- What the receiver noted alone makes the debt smaller, no more.
    settled := case when way.receiver_shares then 0 else least(noted.owed, noted.received) end;
    -- What counts without the payer's notes: the receiver's, and what was written off before a payment showed.
    known := case when way.receiver_shares then noted.received else settled end + greatest(0, noted.owing - noted.owed);
    -- What both noted beyond the debt is owed back, also where the debt had been written off before.
    both_noted := case when way.receiver_shares then 0
      else greatest(0, least(noted.received, noted.paid) - settled) end;
    made_up := least(
      noted.paid - both_noted, case when way.payer_shares then known else greatest(known, noted.owing) end
    );

    if way.payer_shares then
      perform private.drop_payments(way.payer, made_up);
    else
      balances := private.add_balance(balances, way.payer, -made_up - both_noted);
      balances := private.add_balance(balances, way.pays, both_noted);
    end if;
    if not way.receiver_shares then
      balances := private.add_balance(balances, way.receiver, settled + both_noted);
    end if;
    balances := private.add_balance(balances, way.gets, noted.owed - settled);
  end loop;

  -- What has changed about the bills behind the balance goes where the balance goes.
  update public.personal_entries changed set friend_id = taken.id
  from public.personal_friends taken
  where changed.friend_id = any (parted) and changed.correction
    and taken.id in (p_one, p_other) and taken.owner_id = changed.owner_id;

  -- An older row that is taken up again brings its balance along with what has made up for it.
  update public.personal_entries set carry = false
  where carry and friend_id in (p_one, p_other) and friend_id <> all (parted);

  delete from public.personal_entries where friend_id = any (parted) and carry;
  insert into public.personal_entries (owner_id, friend_id, kind, amount, occurred_on, carry, note)
  select owner_id, id, case when balance > 0 then 'they_owe' else 'i_owe' end,
    least(most, abs(balance) - (part - 1) * most), day, id not in (p_one, p_other), 'Carried-over balance'
  from jsonb_each_text(balances) new (friend, value) join public.personal_friends on id = friend::uuid
    cross join lateral (select value::numeric as balance) amount
    cross join lateral generate_series(1, ceil(abs(balance) / most)::integer) part;

  -- What becomes of the bills behind it shows where the debt now is.
  with moved as (
    select bill.id as split_id, private_row.id as before, taken.id as now
    from public.personal_friends private_row join public.personal_friends taken
      on taken.id in (p_one, p_other) and taken.owner_id = private_row.owner_id and taken.id <> private_row.id
      join public.personal_splits bill on bill.owner_id = private_row.owner_id
    where private_row.id = any (rows_of)
      and private_row.id in (select friend_id from private.carried_parts(bill))
      and not exists (
        select from public.personal_split_shares present
        where present.split_id = bill.id and present.friend_id = taken.id
      )
  ), shares as (
    update public.personal_split_shares share set friend_id = now
    from moved where share.split_id = moved.split_id and friend_id = before
  ), payers as (
    update public.personal_splits bill set paid_by_friend_id = now
    from moved where bill.id = split_id and paid_by_friend_id = before
  )
  update public.personal_split_items item set friend_ids = array_replace(friend_ids, before, now)
  from moved where item.split_id = moved.split_id;
end $$;
