-- Money that was really paid goes on counting when a settle-up is made anew: a trip's with what was logged since, a
-- house's with what was changed in it.

-- Without a settlement: paid in a settle-up that was taken back. It counts in the open period, and the next settle-up
-- lists it as done.
alter table public.settlement_transfers alter settlement_id drop not null;
create index on public.settlement_transfers (house_id) where settlement_id is null;

create function private.drop_kept_payments() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  delete from public.settlement_transfers where house_id = old.id and settlement_id is null;
  return null;
end $$;
create trigger drop_kept_payments after delete on public.houses
  for each row execute function private.drop_kept_payments();

alter policy "members mark" on public.settlement_transfers
  using (settlement_id is not null and house_id = any ((select private.my_group_ids())::uuid[]));

-- The one definition of a balance: paid less shared, and in the open period what was paid to each other already. A payer
-- counts with the sum of the shares, so a group's balances always add up to nothing. Without settlements: the open period.
drop function private.balances;
create function private.balances(p_group uuid, p_settlements uuid[] default null)
returns table (settlement_id uuid, user_id uuid, paid_cents bigint, share_cents bigint, balance_cents bigint)
language sql stable security definer set search_path = '' as $$
  with expense as (
    select e.id, e.settlement_id, e.paid_by from public.expenses e
    where p_settlements is null and e.house_id = p_group and e.settlement_id is null and e.deleted_at is null
    union all
    select e.id, e.settlement_id, e.paid_by from public.expenses e
    where e.settlement_id = any (p_settlements) and e.house_id = p_group and e.deleted_at is null
  ), share as (
    -- "offset 0" keeps the lookup by expense: a long settled history makes the planner read all shares instead.
    select expense.settlement_id, paid_by, s.user_id, s.amount
    from expense cross join lateral (
      select * from public.expense_splits where expense_id = expense.id offset 0
    ) as s
  ), kept as (
    select from_user, to_user, amount from public.settlement_transfers t
    where p_settlements is null and t.house_id = p_group and t.settlement_id is null
  )
  select settlement_id, person, round(sum(paid) * 100)::bigint, round(sum(owed) * 100)::bigint,
    round(sum(paid - owed + sent) * 100)::bigint
  from (
    select settlement_id, paid_by as person, amount as paid, 0 as owed, 0 as sent from share
    union all
    select settlement_id, user_id, 0, amount, 0 from share
    union all
    select null, from_user, 0, 0, amount from kept
    union all
    select null, to_user, 0, 0, -amount from kept
  ) as line
  group by settlement_id, person
$$;

create or replace function private.standing(
  p_group uuid, p_user uuid, out balance_cents bigint, out to_pay_cents bigint, out to_get_cents bigint
)
language plpgsql stable security definer set search_path = '' as $$
begin
  select coalesce(sum(b.balance_cents), 0) into balance_cents
  from private.balances(p_group) b where b.user_id = p_user;
  select coalesce(sum(unpaid) filter (where from_user = p_user), 0), coalesce(sum(unpaid) filter (where to_user = p_user), 0)
  into to_pay_cents, to_get_cents
  from (
    select from_user, to_user, round(amount * 100)::bigint - coalesce(paid_amount_cents, 0) as unpaid
    from public.settlement_transfers where house_id = p_group and status = 'pending'
  ) as transfer;
end $$;

create or replace function private.group_balances(
  p_group uuid, p_settlement uuid default null, p_settlements uuid[] default null
) returns table (user_id uuid, paid_cents bigint, share_cents bigint, balance_cents bigint, settlement_id uuid)
language plpgsql stable security definer set search_path = '' as $$
begin
  perform private.need_member(p_group);
  return query
  select b.user_id, b.paid_cents, b.share_cents, b.balance_cents, b.settlement_id
  from private.balances(
    p_group, case when p_settlement is null then p_settlements else p_settlements || p_settlement end
  ) b;
end $$;

-- Takes away the payments of a settle-up that stand like this. What was paid of them stays, as a payment of its own.
create function private.drop_unpaid(p_settlement uuid, p_statuses text[]) returns void
language sql security definer set search_path = '' as $$
  with unpaid as (
    delete from public.settlement_transfers where settlement_id = p_settlement and status = any (p_statuses)
    returning *
  )
  insert into public.settlement_transfers (settlement_id, from_user, to_user, amount, status, paid_at, paid_by)
  select settlement_id, from_user, to_user, paid_amount_cents / 100.0, 'paid', coalesce(iou_at, now()), from_user
  from unpaid where paid_amount_cents > 0
$$;

-- Whether a plan brings everybody to nothing after the payments that are done already, with payments from who owes to who
-- is owed only, and no more of them than that takes.
create or replace function private.plan_fits(p_group uuid, p_settlement uuid, p_transfers jsonb) returns boolean
language sql stable security definer set search_path = '' as $$
  with balance as (
    select user_id, sum(cents) as cents
    from (
      select user_id, balance_cents as cents from private.balances(p_group, array[p_settlement])
      union all
      select from_user, round(amount * 100) from public.settlement_transfers where settlement_id = p_settlement
      union all
      select to_user, -round(amount * 100) from public.settlement_transfers where settlement_id = p_settlement
    ) line
    group by user_id
  ), plan as (
    select * from jsonb_to_recordset(p_transfers) as sent (from_user uuid, to_user uuid, amount_cents numeric)
  )
  select (select count(*) from plan) <= greatest((select count(*) from balance where cents <> 0) - 1, 0)
  and (select count(*) = count(distinct (from_user, to_user)) from plan)
  and not exists (
    select from plan
    left join balance debtor on debtor.user_id = from_user and debtor.cents < 0
    left join balance creditor on creditor.user_id = to_user and creditor.cents > 0
    where debtor.user_id is null or creditor.user_id is null
      or coalesce(amount_cents <= 0 or amount_cents <> trunc(amount_cents), true)
  ) and not exists (
    select from balance where cents
      + coalesce((select sum(amount_cents) from plan where from_user = user_id), 0)
      - coalesce((select sum(amount_cents) from plan where to_user = user_id), 0) <> 0
  )
$$;

-- Locks the open period in. The phone sends the payments it planned; they must fit exactly the expenses found here.
create or replace function private.cut_settlement(
  p_group uuid, p_end date, p_transfers jsonb, p_recalculate boolean default false
) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  me constant uuid := private.me();
  today constant date := (now() at time zone 'utc')::date;
  last_day constant date := least(greatest(coalesce(p_end, today), today - 1), today + 1);
  settled_group public.houses;
  waiting public.settlements;
  settled uuid;
  closed boolean;
  expired uuid[];
  photos text[];
begin
  perform from public.houses where id = p_group for update; -- holds back new expenses too
  settled_group := private.need_member(p_group);
  if settled_group.type = 'trip' and settled_group.status <> 'ended' and not p_recalculate then
    raise exception using errcode = 'WT006', message = 'End the trip first, then settle up.';
  end if;
  select * into waiting from public.settlements where house_id = p_group and status = 'open';

  if p_recalculate then
    if settled_group.type <> 'trip' or settled_group.created_by <> me then
      raise exception using errcode = 'WT001', message = 'Only the organiser can do that.';
    elsif waiting.id is null then
      raise exception using errcode = 'WS003', message = 'There is no settle-up to recalculate.';
    end if;
    perform private.need_nobody_left(waiting);
    perform private.drop_unpaid(waiting.id, '{pending}');
    settled := waiting.id;
  else
    if not exists (
      select from public.expenses e where house_id = p_group and settlement_id is null and deleted_at is null
        and exists (select from public.expense_splits where expense_id = e.id)
    ) and not exists (
      select from public.settlement_transfers where house_id = p_group and settlement_id is null
    ) then
      return null; -- also the answer to a repeat whose first answer was lost
    elsif waiting.id is not null then
      raise exception using errcode = 'WS001', message = 'A settle-up is still waiting on payments.';
    end if;
    insert into public.settlements (house_id, cut_by) values (p_group, me) returning id into settled;
    update public.settlement_transfers set settlement_id = settled where house_id = p_group and settlement_id is null;
  end if;

  update public.expenses e set settlement_id = settled
  where house_id = p_group and settlement_id is null and deleted_at is null
    and exists (select from public.expense_splits where expense_id = e.id);
  if not private.plan_fits(p_group, settled, coalesce(p_transfers, '[]')) then
    raise exception using errcode = 'WS002', message = 'The balances have changed. Try again.';
  end if;
  insert into public.settlement_transfers (settlement_id, from_user, to_user, amount)
  select settled, from_user, to_user, amount_cents / 100
  from jsonb_to_recordset(coalesce(p_transfers, '[]')) as sent (from_user uuid, to_user uuid, amount_cents numeric);
  update public.settlements set end_date = last_day, start_date = least(last_day, coalesce(
    (select max(end_date) + 1 from public.settlements where house_id = p_group and id <> settled),
    private.local_day((select min(created_at) from public.expenses where settlement_id = settled))
  )) where id = settled;
  closed := private.close_settlement(settled);

  with late as (
    update public.expense_edits set status = 'expired', resolved_at = now()
    where status = 'pending' and expense_id in (select id from public.expenses where settlement_id = settled)
    returning id
  )
  select coalesce(array_agg(id), '{}') into expired from late;
  perform private.emit('edit.resolved', id, p_group, me, '{"outcome": "expired"}') from unnest(expired) id;
  photos := private.drop_old_receipts(settled)
    || array(select unnest(private.drop_request_photo(id)) from unnest(expired) id);
  return jsonb_build_object(
    'settlement_id', settled, 'closed', closed, 'expired_edits', expired, 'photo_cleanup', photos
  );
end $$;

-- Puts the newest settle-up of a house back into the open period.
create or replace function private.reopen_settlement(p_settlement uuid) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  me constant uuid := private.me();
  home constant uuid := (select house_id from public.settlements where id = p_settlement);
  settled_group public.houses;
  settled public.settlements;
  marked integer;
  reopened integer;
  reopening uuid;
begin
  perform from public.houses where id = home for update;
  settled_group := private.need_member(home);
  if settled_group.type = 'trip' then
    raise exception using errcode = 'WT006', message = 'You cannot do that on this trip.';
  elsif private.role_in(home, me) <> 'admin' then
    raise exception using errcode = 'WS005', message = 'Only an admin can reopen a settle-up.';
  end if;
  select * into settled from public.settlements where house_id = home order by created_at desc, id desc limit 1;
  if settled.id is distinct from p_settlement
    or settled.created_at <= (select max(reopened_at) from public.settlement_reopens where house_id = home)
  then
    raise exception using errcode = 'WS004', message = 'Only the newest settle-up can be reopened.';
  end if;

  perform private.need_nobody_left(settled);
  perform private.end_ious(p_settlement);
  perform private.drop_unpaid(p_settlement, '{pending,iou}');
  update public.settlement_transfers set settlement_id = null where settlement_id = p_settlement;
  get diagnostics marked = row_count;
  update public.expenses set settlement_id = null where settlement_id = p_settlement;
  get diagnostics reopened = row_count;
  delete from public.settlements where id = p_settlement;
  perform private.open_waiting(home);
  insert into public.settlement_reopens (house_id, reopened_by, paid_cleared, expenses, start_date, end_date)
  values (home, me, marked, reopened, settled.start_date, settled.end_date)
  returning id into reopening;
  perform private.emit('settlement.reopened', reopening, home, me);
  return jsonb_build_object('reopen_id', reopening, 'paid', marked, 'expenses', reopened);
end $$;
