-- What two people do at the same moment.

-- Holds two people and their ledgers with each other: a bill just being changed must know where its debt is.
create or replace function private.hold_pair(p_one uuid, p_other uuid) returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform from public.profiles where id in (p_one, p_other) order by id for no key update;
  perform from public.personal_friends
  where owner_id = p_one and p_other in (linked_user_id, unlinked_user_id)
    or owner_id = p_other and p_one in (linked_user_id, unlinked_user_id)
  order by id for update;
end $$;

-- Which settle-up of a group waits is settled by one after the other: each must see the payments that the other marks.
create function private.hold_settle_ups(p_group uuid) returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform pg_advisory_xact_lock(hashtextextended('settle-ups:' || p_group, 0));
end $$;

create or replace function private.open_waiting(p_group uuid) returns boolean
language plpgsql security definer set search_path = '' as $$
begin
  perform private.hold_settle_ups(p_group);
  update public.settlements set status = 'open', closed_at = null
  where not exists (select from public.settlements where house_id = p_group and status = 'open') and id = (
    select settled.id from public.settlements settled join public.settlement_transfers transfer
      on transfer.settlement_id = settled.id and transfer.house_id = p_group and transfer.status = 'pending'
    order by settled.created_at, settled.id limit 1
  );
  return found;
end $$;

create or replace function private.close_settlement(p_settlement uuid) returns boolean
language plpgsql security definer set search_path = '' as $$
declare
  settled public.settlements;
begin
  perform private.hold_settle_ups(house_id) from public.settlements where id = p_settlement;
  select * into settled from public.settlements where id = p_settlement for update;
  if settled.status is distinct from 'open'
    or exists (select from public.settlement_transfers where settlement_id = p_settlement and status = 'pending')
  then
    return false;
  end if;
  update public.settlements set status = 'closed', closed_at = now() where id = p_settlement;
  if not private.open_waiting(settled.house_id) then
    perform private.emit('settlement.closed', p_settlement, settled.house_id);
  end if;
  return true;
end $$;

create or replace function private.transfer_marked() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if new.status = 'paid' or new.status = 'received' and old.status = 'pending' then
    perform private.emit('transfer.paid', new.id, new.house_id);
  elsif new.flagged_at is not null and old.flagged_at is null then
    perform private.emit('transfer.flagged', new.id, new.house_id);
  end if;
  if new.status = 'pending' then
    perform private.open_waiting(new.house_id);
  else
    perform private.close_settlement(new.settlement_id);
  end if;
  return null;
end $$;

-- A payment that has just been taken back may have made an older settle-up wait.
create function private.guard_settlement() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform private.hold_settle_ups(new.house_id);
  if exists (select from public.settlements where house_id = new.house_id and status = 'open') then
    raise exception using errcode = 'WS001', message = 'A settle-up is still waiting on payments.';
  end if;
  return new;
end $$;
create trigger guard before insert on public.settlements
  for each row when (new.status = 'open') execute function private.guard_settlement();
