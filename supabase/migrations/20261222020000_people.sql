-- One person: an account, a placeholder for somebody without one, or what is left of a deleted account.
create table public.profiles (
  id uuid primary key,
  name text check (char_length(name) <= 60),
  username text unique check (username ~ '^[a-z0-9_]{3,20}$'),
  username_chosen boolean not null default false,
  username_changed_at timestamptz,
  avatar_url text,
  avatar_color text check (avatar_color ~ '^#[0-9A-F]{6}$'),
  city text check (char_length(city) <= 120),
  country text check (char_length(country) <= 120),
  arrived_year smallint check (arrived_year >= 1990),
  created_at timestamptz not null default now(),
  last_seen_at timestamptz,
  onboarding_seen boolean not null default false,
  house_optional boolean not null default false,
  splits_intro_seen boolean not null default false,
  trips_intro_seen boolean not null default false,
  share_scans boolean,
  news_push boolean not null default false,
  friends_push boolean not null default true,
  social_push boolean not null default true,
  is_placeholder boolean not null default false,
  merged_into uuid,
  deleted_at timestamptz
) with (fillfactor = 80);
create index profiles_username_prefix on public.profiles (username text_pattern_ops)
  where not is_placeholder and deleted_at is null;

alter table public.profiles enable row level security;
grant select on public.profiles to authenticated;
grant update (
  name, avatar_url, city, country, arrived_year, onboarding_seen, house_optional, splits_intro_seen,
  trips_intro_seen, share_scans, news_push, friends_push, social_push
) on public.profiles to authenticated;
create policy "people one knows" on public.profiles for select to authenticated
  using (id = any ((select private.my_people())::uuid[]));
create policy "oneself" on public.profiles for update to authenticated
  using (id = any ((select private.my_people())::uuid[])) with check (id = (select auth.uid()));

create trigger clean before insert or update of name, city, country on public.profiles
  for each row execute function private.clean('name?', 'city?', 'country?');

-- A photo lies in this backend's own storage: any other address would tell a stranger's server who looks at it.
create function private.is_own_photo(p_url text, p_user uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select coalesce(p_url ~ ('^https?://[^/?#]+/storage/v1/object/public/avatars/' || p_user || '/avatar(\?v=[0-9]+)?$')
    and split_part(p_url, '/', 3) in (
      split_part(auth.jwt() ->> 'iss', '/', 3),
      nullif(current_setting('request.headers', true), '')::json ->> 'host'
    ), false)
$$;

create function private.guard_profile() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if new.avatar_url <> coalesce(old.avatar_url, '') and not private.is_own_photo(new.avatar_url, new.id) then
    raise exception using errcode = '23514', message = 'That photo is not yours.';
  end if;
  if new.arrived_year > extract(year from now() + interval '1 day') then
    raise exception using errcode = '23514', message = 'That year has not come yet.';
  end if;
  return new;
end $$;
create trigger guard before update on public.profiles
  for each row when (current_user = 'authenticated') execute function private.guard_profile();

-- Every account gets its profile at the first sign-in. Whatever goes wrong here must not keep anybody out.
create function private.new_account() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  insert into public.profiles (id, name)
  values (new.id, left(private.trimmed(
    coalesce(nullif(new.raw_user_meta_data ->> 'full_name', ''), new.raw_user_meta_data ->> 'name')
  ), 60))
  on conflict do nothing;
  return null;
exception when others then
  raise warning 'No profile for account %: %', new.id, sqlerrm;
  return null;
end $$;
create trigger new_account after insert on auth.users for each row execute function private.new_account();

-- The private home address; not even housemates read it.
create table public.profile_addresses (
  user_id uuid primary key references public.profiles,
  addr_unit text,
  addr_number text,
  addr_street text,
  addr_suburb text,
  addr_state text,
  addr_postcode text,
  address text check (char_length(address) <= 500),
  lat double precision,
  lng double precision,
  place_id text,
  updated_at timestamptz not null default now()
);

alter table public.profile_addresses enable row level security;
grant select, insert, update, delete on public.profile_addresses to authenticated;
create policy "own" on public.profile_addresses for all to authenticated
  using (user_id = (select auth.uid())) with check (user_id = (select auth.uid()));

create trigger clean before insert or update on public.profile_addresses
  for each row execute function private.clean(
    'addr_unit?', 'addr_number?', 'addr_street?', 'addr_suburb?', 'addr_state?', 'addr_postcode?', 'address?',
    'place_id?'
  );
create trigger touch before update on public.profile_addresses for each row execute function private.touch();

-- The handle under which a person is paid. Housemates read it through `payids_for`.
create table public.payids (
  user_id uuid primary key references public.profiles,
  payid text not null check (char_length(payid) between 3 and 100 and payid !~ '[\n\r]'),
  updated_at timestamptz not null default now()
);

alter table public.payids enable row level security;
grant select, insert, update, delete on public.payids to authenticated;
create policy "own" on public.payids for all to authenticated
  using (user_id = (select auth.uid())) with check (user_id = (select auth.uid()));

create trigger clean before insert or update on public.payids
  for each row execute function private.clean('payid');
create trigger touch before update on public.payids for each row execute function private.touch();

-- Requests, friends and blocks between two accounts. A declined request is deleted.
create table public.friendships (
  id uuid primary key default gen_random_uuid(),
  requester_id uuid not null references public.profiles, -- of a block: who blocked
  addressee_id uuid not null references public.profiles,
  status text not null default 'pending' check (status in ('pending', 'accepted', 'blocked')),
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  check (requester_id <> addressee_id)
);
create unique index friendships_pair on public.friendships
  (least(requester_id, addressee_id), greatest(requester_id, addressee_id)) where status <> 'blocked';
create unique index friendships_block on public.friendships (requester_id, addressee_id) where status = 'blocked';
create index on public.friendships (requester_id);
create index on public.friendships (addressee_id);

alter table public.friendships enable row level security;
grant select on public.friendships to authenticated;
create policy "own, but no block by the other side" on public.friendships for select to authenticated
  using (requester_id = (select auth.uid()) or (addressee_id = (select auth.uid()) and status <> 'blocked'));

create trigger touch before update on public.friendships for each row execute function private.touch();

-- The maker's staff, kept by hand.
create table public.app_admins (
  user_id uuid primary key references public.profiles
);

alter table public.app_admins enable row level security;
grant select on public.app_admins to authenticated;
create policy "own" on public.app_admins for select to authenticated using (user_id = (select auth.uid()));

-- Which account a phone's pushes go to.
create table public.push_tokens (
  token text primary key check (char_length(token) <= 500),
  user_id uuid not null references public.profiles,
  platform text not null,
  timezone text,
  updated_at timestamptz not null default now()
);
create index on public.push_tokens (user_id);

alter table public.push_tokens enable row level security;
grant select, delete on public.push_tokens to authenticated;
create policy "own" on public.push_tokens for select to authenticated using (user_id = (select auth.uid()));
create policy "own removal" on public.push_tokens for delete to authenticated using (user_id = (select auth.uid()));
create trigger touch before update on public.push_tokens for each row execute function private.touch();
