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
grant select, insert on public.shared_assets to authenticated;
create policy "members read" on public.shared_assets for select to authenticated
  using (house_id = any ((select private.my_group_ids())::uuid[]));
create policy "members add" on public.shared_assets for insert to authenticated
  with check (house_id = any ((select private.my_group_ids())::uuid[]) and created_by = (select auth.uid()));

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
