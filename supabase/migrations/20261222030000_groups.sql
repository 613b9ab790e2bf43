-- One group: a house, where people live, or a trip.
create table public.houses (
  id uuid primary key default gen_random_uuid(),
  type text not null check (type in ('house', 'trip')),
  name text not null check (char_length(name) between 1 and 80),
  currency text not null default 'AUD' check (currency ~ '^[A-Z]{3}$'),
  status text not null default 'active' check (status = 'active' or (status = 'ended' and type = 'trip')),
  created_by uuid not null, -- on trips the organiser, always the admin too
  created_at timestamptz not null default now(),
  settings jsonb not null default '{}'
    check (jsonb_typeof(settings) = 'object' and octet_length(settings::text) <= 8192),
  features jsonb default '{}' check (jsonb_typeof(features) = 'object' and octet_length(features::text) <= 8192),
  note text check (char_length(note) <= 2000),
  note_updated_by uuid,
  note_updated_at timestamptz,
  pinned_message_id uuid,
  invite_code text unique,
  invite_code_expires_at timestamptz,
  address text check (char_length(address) <= 500),
  addr_unit text,
  addr_number text,
  addr_street text,
  addr_suburb text,
  addr_state text,
  addr_postcode text,
  lat double precision,
  lng double precision,
  place_id text,
  touched_at timestamptz -- set when a row of a trip turns invisible, which sends no live event of its own
);
create index on public.houses (place_id) where type = 'house';

alter table public.houses enable row level security;
grant select, delete on public.houses to authenticated;
grant update (
  name, settings, features, currency, address, addr_unit, addr_number, addr_street, addr_suburb, addr_state,
  addr_postcode, lat, lng
) on public.houses to authenticated;
create policy "members read" on public.houses for select to authenticated
  using (id = any ((select private.my_group_ids())::uuid[]));
create policy "members change" on public.houses for update to authenticated
  using (id = any ((select private.my_group_ids())::uuid[]));
create policy "members delete" on public.houses for delete to authenticated
  using (id = any ((select private.my_group_ids())::uuid[]));

create trigger clean before insert or update on public.houses
  for each row execute function private.clean(
    'name', 'note?', 'address?', 'addr_unit?', 'addr_number?', 'addr_street?', 'addr_suburb?', 'addr_state?',
    'addr_postcode?', 'place_id?'
  );

-- A day out of a trip's settings, which are written by the phone.
create function private.day_from(p_settings jsonb, p_key text) returns date
language plpgsql immutable set search_path = '' as $$
begin
  if p_settings ->> p_key !~ '^\d{4}-\d\d-\d\d$' then
    raise exception using errcode = '22P02', message = 'That is not a day.';
  end if;
  return (p_settings ->> p_key)::date;
end $$;

create function private.check_trip_days(p_start date, p_end date) returns void
language plpgsql immutable set search_path = '' as $$
begin
  if p_end < p_start then
    raise exception using errcode = 'WT004', message = 'The trip cannot end before it starts.';
  end if;
end $$;

-- Money already logged keeps its currency, and its group.
create function private.has_expenses(p_group uuid) returns boolean
language plpgsql stable security definer set search_path = '' as $$
begin
  return exists (select from public.expenses where house_id = p_group and deleted_at is null);
end $$;

create function private.guard_group_change() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  is_admin constant boolean := private.role_in(old.id, auth.uid()) = 'admin';
  kept text[] := array['expense_changes', 'ended_at'];
begin
  if new.name is distinct from old.name then
    if old.type = 'house' and not is_admin then
      raise exception using errcode = 'HN001', message = 'Only an admin can rename the house.';
    elsif coalesce(new.name, '') = '' and old.type = 'house' then
      raise exception using errcode = 'HN002', message = 'The house needs a name.';
    elsif coalesce(new.name, '') = '' then
      raise exception using errcode = 'WT003', message = 'Give the trip a name.';
    end if;
  end if;

  if new.features is distinct from old.features and not is_admin then
    raise exception using errcode = '42501', message = 'Only an admin can change this.';
  end if;

  if new.currency is distinct from old.currency then
    if old.type = 'house' and not is_admin then
      raise exception using errcode = '42501', message = 'Only an admin can change this.';
    end if;
    -- Waits for expenses that are being saved: each holds a weaker lock on its group.
    perform from public.houses where id = old.id for update;
    if private.has_expenses(old.id) then
      raise exception using errcode = 'WT006', message = 'The currency is fixed once the first expense is logged.';
    end if;
  end if;

  if (new.address, new.addr_unit, new.addr_number, new.addr_street, new.addr_suburb, new.addr_state,
      new.addr_postcode, new.lat, new.lng)
    is distinct from (old.address, old.addr_unit, old.addr_number, old.addr_street, old.addr_suburb, old.addr_state,
      old.addr_postcode, old.lat, old.lng)
  then
    if old.type <> 'house' then
      raise exception using errcode = 'WT006', message = 'You cannot do that here.';
    end if;
    new.place_id := null;
  end if;

  if new.settings is distinct from old.settings then
    -- Every member saves the settings whole, as loaded, so what is not theirs to change stays without an error.
    if old.created_by <> auth.uid() then
      kept := kept || array['members_can_invite', 'expense_alert_cents'];
    end if;
    new.settings := (new.settings - kept)
      || (select coalesce(jsonb_object_agg(key, value), '{}') from jsonb_each(old.settings) where key = any (kept));
    perform private.check_trip_days(private.day_from(new.settings, 'start_date'), private.day_from(new.settings, 'end_date'));
  end if;
  return new;
end $$;
create trigger guard before update on public.houses
  for each row when (current_user = 'authenticated') execute function private.guard_group_change();
create trigger no_row_changed after update on public.houses referencing new table as changed
  for each statement when (current_user = 'authenticated')
  execute function private.no_row('WT006', 'You cannot do that here.');

create function private.guard_group_removal() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if old.type <> 'trip' then
    raise exception using errcode = 'WT006', message = 'You cannot do that here.';
  elsif old.created_by <> auth.uid() then
    raise exception using errcode = 'WT001', message = 'Only the organiser can do that.';
  elsif private.has_expenses(old.id) then
    raise exception using errcode = 'WT006', message = 'A trip with expenses cannot be deleted.';
  end if;
  return old;
end $$;
create trigger guard_removal before delete on public.houses
  for each row when (current_user = 'authenticated') execute function private.guard_group_removal();
create trigger no_row_removed after delete on public.houses referencing old table as changed
  for each statement when (current_user = 'authenticated')
  execute function private.no_row('WT006', 'You cannot do that here.');

create function private.trash_group_files() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform private.trash(bucket_id, name, 'houses') from storage.objects
  where bucket_id in ('receipts', 'member-photos', 'checklist') and name like old.id || '/%';
  return null;
end $$;
create trigger files_gone after delete on public.houses for each row execute function private.trash_group_files();

-- One person's membership of one group; the same row serves again when they come back.
create table public.house_members (
  id uuid primary key default gen_random_uuid(),
  house_id uuid not null references public.houses on delete cascade,
  user_id uuid not null references public.profiles,
  role text not null default 'member' check (role in ('admin', 'member')),
  joined_at timestamptz not null default now(),
  left_at timestamptz,
  notification_prefs jsonb
    check (jsonb_typeof(notification_prefs) = 'object' and octet_length(notification_prefs::text) <= 2048),
  left_by uuid,
  is_house boolean not null,
  unique (house_id, user_id)
);
create unique index house_members_one_house on public.house_members (user_id) where left_at is null and is_house;
create index house_members_active on public.house_members (user_id) where left_at is null;

alter table public.house_members enable row level security;
grant select on public.house_members to authenticated;
grant update (role, left_at, notification_prefs) on public.house_members to authenticated;
create policy "members read" on public.house_members for select to authenticated
  using (house_id = any ((select private.my_group_ids())::uuid[]));
create policy "members change" on public.house_members for update to authenticated
  using (house_id = any ((select private.my_group_ids())::uuid[]));

create function private.copy_group_type() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  new.is_house := (select type = 'house' from public.houses where id = new.house_id);
  return new;
end $$;
create trigger copy_type before insert on public.house_members
  for each row execute function private.copy_group_type();

-- Real members: in the group now, with an account.
create function private.real_members(p_group uuid) returns setof public.house_members
language sql stable security definer set search_path = '' as $$
  select m.* from public.house_members m join public.profiles p on p.id = m.user_id
  where m.house_id = p_group and m.left_at is null and not p.is_placeholder and p.deleted_at is null
$$;

-- The app ends other people's memberships and gives out roles by table writes.
create function private.guard_membership() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  me constant uuid := private.me();
  money record;
begin
  if new.notification_prefs is distinct from old.notification_prefs and old.user_id <> me then
    raise exception using errcode = '42501', message = 'You can only change your own notifications.';
  end if;
  if (new.role, new.left_at) is not distinct from (old.role, old.left_at) then
    return new;
  end if;

  if not old.is_house then
    raise exception using errcode = 'WT006', message = 'You cannot do that on this trip.';
  end if;
  -- One after the other, or two admins could take each other's role at once.
  perform from public.houses where id = old.house_id for no key update;
  if private.role_in(old.house_id, me) is distinct from 'admin' then
    raise exception using errcode = 'WE010', message = 'Only an admin can change this.';
  end if;

  if new.role <> old.role then
    if not exists (select from private.real_members(old.house_id) where user_id = old.user_id) then
      raise exception using errcode = '42501', message = 'Only housemates with an account can be an admin.';
    elsif not exists (
      select from private.real_members(old.house_id) where role = 'admin' and (user_id <> old.user_id or new.role = 'admin')
    ) then
      raise exception using errcode = '42501', message = 'Somebody has to run the house. Make someone else an admin first.';
    end if;
  end if;

  if new.left_at is distinct from old.left_at then
    if old.left_at is not null or old.user_id = me then
      raise exception using errcode = '42501', message = 'That change is not allowed.';
    end if;
    select * into money from private.standing(old.house_id, old.user_id);
    if money.balance_cents <> 0 or money.to_get_cents <> money.to_pay_cents then
      raise exception using errcode = 'WH005', message = 'They still owe or are owed money. Settle up first.';
    end if;
    new.left_at := now();
    new.left_by := me;
  end if;
  return new;
end $$;
create trigger guard before update on public.house_members
  for each row when (current_user = 'authenticated') execute function private.guard_membership();

-- A group with people never stays without somebody who runs it; on a trip that is its organiser.
create function private.keep_admin(p_group uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  successor uuid;
begin
  if exists (
    select from private.real_members(p_group) m join public.houses g on g.id = m.house_id
    where m.role = 'admin' and (g.type = 'house' or g.created_by = m.user_id)
  ) then
    return;
  end if;
  select user_id into successor from private.real_members(p_group) order by joined_at, id limit 1;
  if successor is not null then
    update public.house_members set role = 'admin' where house_id = p_group and user_id = successor;
    update public.houses set created_by = successor where id = p_group and type = 'trip';
  end if;
end $$;

create function private.membership_ended() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  person public.profiles;
begin
  perform private.keep_admin(new.house_id);
  select * into person from public.profiles where id = new.user_id;
  if person.is_placeholder then
    return null;
  elsif new.left_by <> new.user_id then
    perform private.emit('member.removed', new.id, new.house_id, new.left_by, jsonb_build_object('name', person.name));
  elsif new.is_house then
    perform private.emit('member.left', new.id, new.house_id, new.user_id, jsonb_build_object('name', person.name));
  end if;
  return null;
end $$;
create trigger ended after update of left_at on public.house_members
  for each row when (old.left_at is null and new.left_at is not null) execute function private.membership_ended();

create function private.end_membership(p_group uuid, p_user uuid, p_by uuid) returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform from public.houses where id = p_group for no key update;
  update public.house_members set left_at = now(), left_by = p_by
  where house_id = p_group and user_id = p_user and left_at is null;
end $$;

-- An invitation into a group, to an account or an e-mail address. Inviting again renews the open row.
create table public.house_invites (
  id uuid primary key default gen_random_uuid(),
  house_id uuid not null references public.houses on delete cascade,
  user_id uuid, -- for an address: the account that has it confirmed
  email text check (email = lower(btrim(email)) and char_length(email) <= 254),
  name text check (char_length(name) <= 120),
  invited_by uuid not null,
  created_at timestamptz not null default now(),
  expires_at timestamptz not null default now() + interval '14 days',
  accepted_at timestamptz,
  declined_at timestamptz,
  revoked_at timestamptz,
  emailed_at timestamptz,
  check (user_id is not null or email is not null)
);
create unique index house_invites_open_email on public.house_invites (house_id, email)
  where accepted_at is null and declined_at is null and revoked_at is null;
create unique index house_invites_open_user on public.house_invites (house_id, user_id)
  where accepted_at is null and declined_at is null and revoked_at is null;
create index house_invites_email on public.house_invites (email)
  where accepted_at is null and declined_at is null and revoked_at is null;
create index house_invites_user on public.house_invites (user_id)
  where accepted_at is null and declined_at is null and revoked_at is null;
create index on public.house_invites (house_id, created_at desc);

alter table public.house_invites enable row level security;
grant select on public.house_invites to authenticated;
create policy "members read" on public.house_invites for select to authenticated
  using (house_id = any ((select private.my_group_ids())::uuid[]));

create function private.is_open(p_invite public.house_invites) returns boolean
language sql stable set search_path = '' as $$
  select p_invite.accepted_at is null and p_invite.declined_at is null and p_invite.revoked_at is null
    and p_invite.expires_at > now()
$$;

-- Everybody who comes into a group comes through here. Joining a house ends the membership of another one, money
-- owed or not. False when the group has ended.
create function private.enter_group(p_group uuid, p_user uuid, p_joined_at timestamptz default now()) returns boolean
language plpgsql security definer set search_path = '' as $$
declare
  entered public.houses;
  other_house uuid;
  membership uuid;
begin
  -- Two joins of one person run one after the other; groups are locked in one order, so that no two joins wait for
  -- each other.
  perform from public.profiles where id = p_user for no key update;
  perform from public.houses
  where id = p_group
    or id in (select house_id from public.house_members where user_id = p_user and left_at is null and is_house)
  order by id for no key update;

  select * into entered from public.houses where id = p_group and status = 'active';
  if entered.id is null then
    return false;
  end if;
  if entered.type = 'house' then
    for other_house in
      select house_id from public.house_members
      where user_id = p_user and left_at is null and is_house and house_id <> p_group
    loop
      perform private.end_membership(other_house, p_user, p_user);
    end loop;
  end if;

  insert into public.house_members as m (house_id, user_id, joined_at) values (p_group, p_user, p_joined_at)
  on conflict (house_id, user_id) do update
    set left_at = null, left_by = null, role = 'member', joined_at = excluded.joined_at
    where m.left_at is not null
  returning id into membership;
  if membership is null then
    return true; -- in already
  end if;

  perform private.keep_admin(p_group);
  if entered.type = 'trip' then
    update public.profiles set house_optional = true
    where id = p_user and not house_optional
      and not exists (select from public.house_members where user_id = p_user and left_at is null and is_house);
  end if;
  update public.house_invites i set accepted_at = now()
  where house_id = p_group and (user_id = p_user or email = private.email_of(p_user)) and private.is_open(i);
  if exists (select from private.real_members(p_group) where user_id <> p_user) then
    perform private.emit('member.joined', membership, p_group, p_user);
  end if;
  return true;
end $$;

-- A member's photo inside one group.
create table public.member_photos (
  house_id uuid references public.houses on delete cascade,
  user_id uuid,
  path text not null,
  color text check (color ~ '^#[0-9A-F]{6}$'),
  primary key (house_id, user_id)
);

alter table public.member_photos enable row level security;
grant select on public.member_photos to authenticated;
create policy "members read" on public.member_photos for select to authenticated
  using (house_id = any ((select private.my_group_ids())::uuid[]));
create trigger file_gone after update or delete on public.member_photos
  for each row execute function private.file_gone('member-photos', 'path');

-- Things a house bought together.
create table public.shared_assets (
  id uuid primary key default gen_random_uuid(),
  house_id uuid not null references public.houses on delete cascade,
  name text not null check (char_length(name) between 1 and 120),
  price numeric(12,2) not null check (price > 0 and price <= 99999999.99),
  life_months integer not null check (life_months >= 1),
  purchased_on date not null default (now() at time zone 'Australia/Sydney')::date,
  created_by uuid not null
);
create index on public.shared_assets (house_id, purchased_on desc);

alter table public.shared_assets enable row level security;
grant select on public.shared_assets to authenticated;
grant insert (house_id, name, price, life_months, created_by) on public.shared_assets to authenticated;
create policy "members read" on public.shared_assets for select to authenticated
  using (house_id = any ((select private.my_group_ids())::uuid[]));
create policy "members add" on public.shared_assets for insert to authenticated
  with check (
    house_id = any ((select private.my_group_ids())::uuid[]) and created_by = (select auth.uid())
    and exists (select from public.houses where id = house_id and type = 'house')
  );
create trigger clean before insert on public.shared_assets for each row execute function private.clean('name');

-- Who paid which part of it.
create table public.asset_contributions (
  asset_id uuid references public.shared_assets on delete cascade,
  user_id uuid,
  amount numeric(12,2) not null check (amount >= 0 and amount <= 99999999.99),
  house_id uuid not null,
  primary key (asset_id, user_id)
);

alter table public.asset_contributions enable row level security;
grant select on public.asset_contributions to authenticated;
grant insert (asset_id, user_id, amount) on public.asset_contributions to authenticated;
create policy "members read" on public.asset_contributions for select to authenticated
  using (house_id = any ((select private.my_group_ids())::uuid[]));
create policy "members add" on public.asset_contributions for insert to authenticated
  with check (house_id = any ((select private.my_group_ids())::uuid[]));
create trigger copy_group before insert on public.asset_contributions
  for each row execute function private.copy_group('shared_assets', 'asset_id');

create function private.guard_contributions() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if exists (
    select from added where not exists (
      select from public.house_members m where m.house_id = added.house_id and m.user_id = added.user_id
    )
  ) then
    raise exception using errcode = 'WE012', message = 'That person isn’t in this group yet.';
  elsif exists (
    select from public.shared_assets asset where id in (select asset_id from added)
      and price <> (select sum(amount) from public.asset_contributions where asset_id = asset.id)
  ) then
    raise exception using errcode = 'WE014', message = 'The shares do not add up to the amount.';
  end if;
  return null;
end $$;
create trigger guard after insert on public.asset_contributions referencing new table as added
  for each statement when (current_user = 'authenticated') execute function private.guard_contributions();

-- The group, when the caller is an active member of it; else a refusal with the given code.
create function private.need_member(
  p_group uuid, p_code text default '42501', p_message text default 'You are no longer in that group.'
) returns public.houses
language plpgsql stable security definer set search_path = '' as $$
declare
  found_group public.houses;
begin
  select g.* into found_group from public.houses g join public.house_members m on m.house_id = g.id
  where g.id = p_group and m.user_id = private.me() and m.left_at is null;
  if found_group.id is null then
    raise exception using errcode = p_code, message = p_message;
  end if;
  return found_group;
end $$;

-- Taking over a placeholder's spot: everything in the group that names the placeholder names the account instead,
-- settled periods included. History and comments stay as written.

-- {person: number} with one person's number added to the other's, up to a most.
create function private.merge_key(p_numbers jsonb, p_from uuid, p_to uuid, p_most numeric default null) returns jsonb
language sql immutable set search_path = '' as $$
  select case when p_numbers ? p_from::text then
    (p_numbers - p_from::text) || jsonb_build_object(p_to, least(
      coalesce((p_numbers ->> p_to::text)::numeric, 0) + (p_numbers ->> p_from::text)::numeric, p_most
    ))
  else p_numbers end
$$;

-- Owners of a receipt line in order, with the units of both people joined.
create function private.merge_owners(
  p_owners uuid[], p_units integer[], p_from uuid, p_to uuid, out owners uuid[], out units integer[]
)
language sql immutable set search_path = '' as $$
  select array_agg(owner order by place), case when p_units is not null then array_agg(count order by place) end
  from (
    select case when owner = p_from then p_to else owner end as owner, min(place) as place, sum(count)::integer as count
    from unnest(p_owners, p_units) with ordinality as line (owner, count, place)
    group by 1
  ) merged
$$;

create function private.merge_proposal(p_proposal jsonb, p_from uuid, p_to uuid) returns jsonb
language plpgsql immutable set search_path = '' as $$
declare
  proposal jsonb := p_proposal;
  patch jsonb := p_proposal -> 'patch';
  line jsonb;
  lines jsonb := '[]';
  merged record;
begin
  if patch ->> 'paid_by' = p_from::text then
    patch := patch || jsonb_build_object('paid_by', p_to);
  end if;
  if jsonb_typeof(patch -> 'split_weights') = 'object' then
    patch := patch || jsonb_build_object('split_weights', private.merge_key(patch -> 'split_weights', p_from, p_to));
  end if;

  if jsonb_typeof(proposal -> 'splits') = 'array' then
    if proposal -> 'splits' @> jsonb_build_array(
      jsonb_build_object('user_id', p_from), jsonb_build_object('user_id', p_to)
    ) and coalesce(patch ->> 'split_mode', 'equal') in ('equal', 'selected', 'shares') then
      patch := coalesce(patch, '{}') || '{"split_mode": "shares", "split_weights": null}';
    end if;
    proposal := proposal || jsonb_build_object('splits', (
      select coalesce(jsonb_agg(jsonb_build_object('user_id', person, 'amount', amount)), '[]')
      from (
        select case share ->> 'user_id' when p_from::text then p_to::text else share ->> 'user_id' end as person,
          sum((share ->> 'amount')::numeric) as amount
        from jsonb_array_elements(proposal -> 'splits') share
        group by 1
      ) shares
      where amount <> 0
    ));
  end if;

  if jsonb_typeof(proposal -> 'items') = 'array' then
    for line in select value from jsonb_array_elements(proposal -> 'items') loop
      if line -> 'personal_user_ids' ? p_from::text then
        select * into merged from private.merge_owners(
          array(select jsonb_array_elements_text(line -> 'personal_user_ids'))::uuid[],
          case when jsonb_typeof(line -> 'owner_units') = 'array'
            then array(select jsonb_array_elements_text(line -> 'owner_units'))::integer[] end,
          p_from, p_to
        );
        line := line || jsonb_build_object('personal_user_ids', merged.owners, 'personal_user_id', merged.owners[1]);
        if merged.units is not null then
          line := line || jsonb_build_object('owner_units', merged.units);
        end if;
      elsif line ->> 'personal_user_id' = p_from::text then
        line := line || jsonb_build_object('personal_user_id', p_to);
      end if;
      lines := lines || jsonb_build_array(line);
    end loop;
    proposal := proposal || jsonb_build_object('items', lines);
  end if;

  if proposal -> 'joiners' ? p_from::text then
    proposal := proposal || jsonb_build_object('joiners', (
      select jsonb_agg(distinct case person when p_from::text then p_to::text else person end)
      from jsonb_array_elements_text(proposal -> 'joiners') person
    ));
  end if;
  return case when patch is null then proposal else proposal || jsonb_build_object('patch', patch) end;
end $$;

create function private.move_expenses(p_group uuid, p_from uuid, p_to uuid) returns void
language plpgsql security definer set search_path = '' as $$
begin
  update public.expenses set paid_by = p_to where house_id = p_group and paid_by = p_from;
  update public.expenses set created_by = p_to where house_id = p_group and created_by = p_from;

  -- Where both have a share, one person now has the sum of two: shares by amount say so when the expense is edited.
  update public.expenses set split_mode = 'shares', split_weights = null
  where house_id = p_group and split_mode in ('equal', 'selected', 'shares') and id in (
    select expense_id from public.expense_splits where user_id = p_from
    intersect
    select expense_id from public.expense_splits where user_id = p_to
  );
  delete from public.expense_splits where house_id = p_group and user_id in (p_from, p_to) and expense_id in (
    select theirs.expense_id from public.expense_splits theirs
      join public.expense_splits mine on mine.expense_id = theirs.expense_id and mine.user_id = p_to
    where theirs.user_id = p_from and theirs.amount + mine.amount = 0
  );
  with moved as (
    delete from public.expense_splits theirs
    where house_id = p_group and user_id = p_from
    returning expense_id, amount
  )
  insert into public.expense_splits as mine (expense_id, user_id, amount, house_id)
  select expense_id, p_to, amount, p_group from moved
  on conflict (expense_id, user_id) do update set amount = mine.amount + excluded.amount;

  update public.expenses set
    split_weights = private.merge_key(split_weights, p_from, p_to),
    split_days = case when split_days is not null then split_days || jsonb_build_object('home', private.merge_key(
      split_days -> 'home', p_from, p_to, (split_days ->> 'period_days')::numeric
    )) end
  where house_id = p_group and (split_weights ? p_from::text or split_days -> 'home' ? p_from::text);

  update public.expense_items item set
    personal_user_ids = merged.owners, owner_units = merged.units, personal_user_id = merged.owners[1]
  from public.expense_items line
    cross join lateral private.merge_owners(line.personal_user_ids, line.owner_units, p_from, p_to) merged
  where item.id = line.id and p_from = any (line.personal_user_ids)
    and line.expense_id in (select id from public.expenses where house_id = p_group);
  update public.expense_items set personal_user_id = p_to
  where personal_user_id = p_from and expense_id in (select id from public.expenses where house_id = p_group);

  update public.expense_edits set proposal = private.merge_proposal(proposal, p_from, p_to)
  where house_id = p_group and status = 'pending';
end $$;

-- Turns and days of a roster keep their order, which says who is first.
create function private.merge_weekdays(p_days json, p_from uuid, p_to uuid) returns json
language sql immutable set search_path = '' as $$
  select coalesce(json_object_agg(person, days order by place), '{}')
  from (
    select person, min(place) as place, coalesce(json_agg(distinct day) filter (where day is not null), '[]') as days
    from (
      select case key when p_from::text then p_to::text else key end as person, place, day::integer
      from json_each(p_days) with ordinality as entry (key, value, place)
        left join lateral json_array_elements_text(value) day on true
    ) entries
    group by person
  ) merged
$$;

create function private.merge_list(p_people uuid[], p_from uuid, p_to uuid) returns uuid[]
language sql immutable set search_path = '' as $$
  select coalesce(array_agg(person order by place), '{}')
  from (
    select person, min(place) as place
    from unnest(array_replace(p_people, p_from, p_to)) with ordinality as entry (person, place)
    group by person
  ) merged
$$;

create function private.move_person(p_group uuid, p_from uuid, p_to uuid) returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform private.move_expenses(p_group, p_from, p_to);

  -- A payment to oneself is none; without it the settle-up may be complete.
  delete from public.settlement_transfers
  where house_id = p_group and (from_user, to_user) in ((p_from, p_to), (p_to, p_from));
  update public.settlement_transfers set from_user = p_to where house_id = p_group and from_user = p_from;
  update public.settlement_transfers set to_user = p_to where house_id = p_group and to_user = p_from;
  perform private.close_settlement(id) from public.settlements where house_id = p_group and status = 'open';

  with moved as (
    delete from public.asset_contributions
    where user_id = p_from and asset_id in (select id from public.shared_assets where house_id = p_group)
    returning asset_id, amount
  )
  insert into public.asset_contributions as mine (asset_id, user_id, amount)
  select asset_id, p_to, amount from moved
  on conflict (asset_id, user_id) do update set amount = mine.amount + excluded.amount;

  -- One absence at most is still open.
  update public.absences mine set away_start = least(mine.away_start, theirs.away_start)
  from public.absences theirs
  where mine.house_id = p_group and mine.user_id = p_to and mine.away_end is null
    and theirs.house_id = p_group and theirs.user_id = p_from and theirs.away_end is null;
  delete from public.absences theirs
  where house_id = p_group and user_id = p_from and away_end is null and exists (
    select from public.absences where house_id = p_group and user_id = p_to and away_end is null
  );
  update public.absences set user_id = p_to where house_id = p_group and user_id = p_from;

  update public.rosters set
    rotation = private.merge_list(rotation, p_from, p_to),
    weekday_assignments = private.merge_weekdays(weekday_assignments, p_from, p_to)
  where house_id = p_group and (p_from = any (rotation) or weekday_assignments::jsonb ? p_from::text);
  update public.roster_completions set completed_by = p_to
  where completed_by = p_from and roster_id in (select id from public.rosters where house_id = p_group);
  update public.nudges set to_user = p_to where house_id = p_group and to_user = p_from;

  update public.member_photos set user_id = p_to where house_id = p_group and user_id = p_from and not exists (
    select from public.member_photos where house_id = p_group and user_id = p_to
  );
  delete from public.member_photos where house_id = p_group and user_id = p_from;

  perform private.end_membership(p_group, p_from, p_to);
  update public.profiles set merged_into = p_to where id = p_from;
  update private.claim_codes set claimed_at = now() where profile_id = p_from and claimed_at is null;
end $$;
