-- A short message that one member sends to the whole house.
create table public.house_alerts (
  id uuid primary key default gen_random_uuid(),
  house_id uuid not null references public.houses on delete cascade,
  sender uuid not null,
  body text not null check (char_length(body) between 1 and 1000),
  -- null = shown until somebody removes it
  expires_at timestamptz check (expires_at between '2000-01-01' and '2100-01-01'),
  created_at timestamptz not null default now()
);
create index on public.house_alerts (house_id, created_at desc);

alter table public.house_alerts enable row level security;
grant select, delete on public.house_alerts to authenticated;
grant insert (id, house_id, sender, body, expires_at) on public.house_alerts to authenticated;
grant update (expires_at) on public.house_alerts to authenticated;
create policy "members read" on public.house_alerts for select to authenticated
  using (house_id = any ((select private.my_group_ids())::uuid[]));
create policy "housemates send" on public.house_alerts for insert to authenticated
  with check (
    house_id = any ((select private.my_group_ids())::uuid[]) and sender = (select auth.uid())
    and exists (select from public.houses where id = house_id and type = 'house')
  );
create policy "members change" on public.house_alerts for update to authenticated
  using (house_id = any ((select private.my_group_ids())::uuid[]));
create policy "members remove" on public.house_alerts for delete to authenticated
  using (house_id = any ((select private.my_group_ids())::uuid[]));

create function private.guard_alert() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if old.sender <> auth.uid() and not old.house_id = any (private.my_admin_ids()) then
    raise exception using errcode = '42501', message = 'Only the person who sent this alert, or an admin, can do that.';
  end if;
  return coalesce(new, old);
end $$;
create trigger guard before update or delete on public.house_alerts
  for each row when (current_user = 'authenticated') execute function private.guard_alert();
create trigger no_row_changed after update on public.house_alerts referencing new table as changed
  for each statement when (current_user = 'authenticated')
  execute function private.no_row('42501', 'This alert is no longer there.');
create trigger clean before insert on public.house_alerts for each row execute function private.clean('body+');
create trigger limit_rows after insert on public.house_alerts
  for each row when (current_user = 'authenticated') execute function private.limit_rows(200);
create trigger tell after insert on public.house_alerts
  for each row execute function private.tell('alert.posted', 'sender');
create trigger untold after delete on public.house_alerts
  for each row execute function private.row_untold('alert');

-- Who has opened an alert.
create table public.house_alert_views (
  alert_id uuid references public.house_alerts on delete cascade,
  user_id uuid,
  seen_at timestamptz not null default now(),
  house_id uuid not null,
  primary key (alert_id, user_id)
);

alter table public.house_alert_views enable row level security;
grant select on public.house_alert_views to authenticated;
grant insert (alert_id, user_id) on public.house_alert_views to authenticated;
create policy "members read" on public.house_alert_views for select to authenticated
  using (house_id = any ((select private.my_group_ids())::uuid[]));
create policy "members mark for themselves" on public.house_alert_views for insert to authenticated
  with check (house_id = any ((select private.my_group_ids())::uuid[]) and user_id = (select auth.uid()));
create trigger copy_group before insert on public.house_alert_views
  for each row execute function private.copy_group('house_alerts', 'alert_id');

create table public.house_alert_reactions (
  alert_id uuid references public.house_alerts on delete cascade,
  user_id uuid,
  emoji text not null check (emoji in ('👍', '✅', '😮', '❤️', '😂', '🙏')),
  house_id uuid not null,
  primary key (alert_id, user_id)
);

alter table public.house_alert_reactions enable row level security;
grant select, delete on public.house_alert_reactions to authenticated;
-- The app saves a reaction by "insert or update", which sets every column it sends.
grant insert (alert_id, user_id, emoji), update (alert_id, user_id, emoji)
  on public.house_alert_reactions to authenticated;
create policy "members read" on public.house_alert_reactions for select to authenticated
  using (house_id = any ((select private.my_group_ids())::uuid[]));
create policy "members react" on public.house_alert_reactions for insert to authenticated
  with check (house_id = any ((select private.my_group_ids())::uuid[]) and user_id = (select auth.uid()));
create policy "members change their own" on public.house_alert_reactions for update to authenticated
  using (house_id = any ((select private.my_group_ids())::uuid[]) and user_id = (select auth.uid()));
create policy "members take back their own" on public.house_alert_reactions for delete to authenticated
  using (house_id = any ((select private.my_group_ids())::uuid[]) and user_id = (select auth.uid()));
-- On an update too: a reaction moved to another alert belongs to that alert's house.
create trigger copy_group before insert or update on public.house_alert_reactions
  for each row execute function private.copy_group('house_alerts', 'alert_id');

-- What is being cooked on a day.
create table public.house_meals (
  id uuid primary key default gen_random_uuid(),
  house_id uuid not null references public.houses on delete cascade,
  meal_date date not null check (meal_date between '2000-01-01' and '2100-01-01'),
  description text not null check (char_length(description) between 1 and 280),
  added_by uuid not null,
  updated_by uuid,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now() check (updated_at between '2000-01-01' and '2100-01-01'),
  unique (house_id, meal_date)
);

alter table public.house_meals enable row level security;
grant select, delete on public.house_meals to authenticated;
grant insert (house_id, meal_date, description, added_by) on public.house_meals to authenticated;
grant update (description, updated_by, updated_at) on public.house_meals to authenticated;
create policy "members read" on public.house_meals for select to authenticated
  using (house_id = any ((select private.my_group_ids())::uuid[]));
create policy "members add" on public.house_meals for insert to authenticated
  with check (house_id = any ((select private.my_group_ids())::uuid[]) and added_by = (select auth.uid()));
create policy "members change" on public.house_meals for update to authenticated
  using (house_id = any ((select private.my_group_ids())::uuid[])) with check (updated_by = (select auth.uid()));
create policy "members clear" on public.house_meals for delete to authenticated
  using (house_id = any ((select private.my_group_ids())::uuid[]));
create trigger clean before insert or update on public.house_meals
  for each row execute function private.clean('description+');

create function private.tell_meal() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform private.emit(
    'meal.set', new.id, new.house_id, p_data => jsonb_build_object('replaced', tg_op = 'UPDATE')
  );
  return null;
end $$;
-- Only for the app's own writes: bringing a cleared meal back is no news.
create trigger tell after insert or update on public.house_meals
  for each row when (current_user = 'authenticated') execute function private.tell_meal();

-- Who does which chore when.
create table public.rosters (
  id uuid primary key default gen_random_uuid(),
  house_id uuid not null references public.houses on delete cascade,
  name text not null check (char_length(name) between 1 and 120),
  icon text not null check (char_length(icon) <= 60),
  mode text not null check (mode in ('rotation', 'weekdays')),
  cadence text not null default 'weekly'
    check (cadence in ('daily', 'every_other_day', 'weekly', 'fortnightly', 'monthly')),
  -- The order of its keys says who is named first; jsonb loses it.
  weekday_assignments json not null default '{}' check (
    json_typeof(weekday_assignments) = 'object' and octet_length(weekday_assignments::text) <= 16384
    and not jsonb_path_exists(weekday_assignments::jsonb, 'strict $.* ? (@.type() != "array")', '{}', true)
    and not jsonb_path_exists(
      weekday_assignments::jsonb, '$.*[*] ? (@.type() != "number" || @ < 0 || @ > 6 || @ != @.floor())'
    )
  ),
  rotation uuid[] not null default '{}' check (cardinality(rotation) <= 200),
  anchor_date date not null check (anchor_date between '2000-01-01' and '2100-01-01'),
  active boolean not null default true,
  created_at timestamptz not null default now()
);
create index on public.rosters (house_id, created_at);

alter table public.rosters enable row level security;
grant select on public.rosters to authenticated;
grant insert (id, house_id, name, icon, mode, cadence, weekday_assignments, rotation, anchor_date)
  on public.rosters to authenticated;
grant update (active) on public.rosters to authenticated;
create policy "members read" on public.rosters for select to authenticated
  using (house_id = any ((select private.my_group_ids())::uuid[]));
create policy "members add" on public.rosters for insert to authenticated
  with check (house_id = any ((select private.my_group_ids())::uuid[]));
create policy "members change" on public.rosters for update to authenticated
  using (house_id = any ((select private.my_group_ids())::uuid[]));
create trigger clean before insert on public.rosters for each row execute function private.clean('name');

create function private.give_turns_to_who_claimed() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  spot record;
begin
  -- Rosters stay for good, and whoever takes over a spot takes over its turns in all of them.
  if exists (
    select unnest(new.rotation)::text
    union select json_object_keys(case json_typeof(new.weekday_assignments) when 'object' then new.weekday_assignments end)
    except select user_id::text from public.house_members where house_id = new.house_id
  ) then
    raise exception using errcode = '23514', message = 'That person isn’t in this house.';
  end if;
  for spot in
    select p.id, p.merged_into from public.house_members m join public.profiles p on p.id = m.user_id
    where m.house_id = new.house_id and p.merged_into is not null
      and (p.id = any (new.rotation) or new.weekday_assignments::jsonb ? p.id::text)
  loop
    new.rotation := private.merge_list(new.rotation, spot.id, spot.merged_into);
    new.weekday_assignments := private.merge_weekdays(new.weekday_assignments, spot.id, spot.merged_into);
  end loop;
  return new;
end $$;
create trigger limit_rows after insert on public.rosters
  for each row when (current_user = 'authenticated') execute function private.limit_rows(100);
create trigger claimed before insert on public.rosters
  for each row when (current_user = 'authenticated') execute function private.give_turns_to_who_claimed();

create table public.roster_completions (
  id uuid primary key default gen_random_uuid(),
  roster_id uuid not null references public.rosters on delete cascade,
  period_index integer not null check (abs(period_index) <= 100000),
  completed_by uuid not null,
  house_id uuid not null,
  created_at timestamptz not null default now(),
  unique (roster_id, period_index)
);

create trigger limit_rows after insert on public.roster_completions
  for each row when (current_user = 'authenticated') execute function private.limit_rows(1000);

alter table public.roster_completions enable row level security;
grant select, delete on public.roster_completions to authenticated;
grant insert (roster_id, period_index, completed_by) on public.roster_completions to authenticated;
create policy "members read" on public.roster_completions for select to authenticated
  using (house_id = any ((select private.my_group_ids())::uuid[]));
create policy "members tick" on public.roster_completions for insert to authenticated
  with check (house_id = any ((select private.my_group_ids())::uuid[]));
create policy "members untick" on public.roster_completions for delete to authenticated
  using (house_id = any ((select private.my_group_ids())::uuid[]));
create trigger copy_group before insert on public.roster_completions
  for each row execute function private.copy_group('rosters', 'roster_id');

create table public.shopping_items (
  id uuid primary key default gen_random_uuid(),
  house_id uuid not null references public.houses on delete cascade,
  name text not null check (char_length(name) between 1 and 120),
  quantity text check (char_length(quantity) <= 120),
  added_by uuid not null,
  done boolean not null default false,
  created_at timestamptz not null default now() check (created_at between '2000-01-01' and '2100-01-01')
);
create index on public.shopping_items (house_id, created_at);
create index shopping_items_open on public.shopping_items (house_id) where not done;
-- Open lists hear of a deleted line by its group.
create unique index shopping_items_identity on public.shopping_items (house_id, id);
alter table public.shopping_items replica identity using index shopping_items_identity;

alter table public.shopping_items enable row level security;
-- Undoing "clear" writes the deleted rows back whole, other people's among them.
grant select, insert, delete on public.shopping_items to authenticated;
grant update (done) on public.shopping_items to authenticated;
create policy "members read" on public.shopping_items for select to authenticated
  using (house_id = any ((select private.my_group_ids())::uuid[]));
create policy "members add" on public.shopping_items for insert to authenticated
  with check (house_id = any ((select private.my_group_ids())::uuid[]));
create policy "members tick" on public.shopping_items for update to authenticated
  using (house_id = any ((select private.my_group_ids())::uuid[]));
create policy "members remove" on public.shopping_items for delete to authenticated
  using (house_id = any ((select private.my_group_ids())::uuid[]));
create trigger limit_rows after insert on public.shopping_items
  for each row when (current_user = 'authenticated') execute function private.limit_rows(2000);
create trigger clean before insert on public.shopping_items for each row execute function private.clean('name');

-- People who left count too: what they did keeps their name.
create function private.was_member(p_group uuid, p_user uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (select from public.house_members where house_id = p_group and user_id = p_user)
$$;

create function private.guard_shopping() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if not private.was_member(new.house_id, new.added_by) then
    raise exception using errcode = '42501', message = 'That person isn’t in this house.';
  end if;
  new.created_at := least(new.created_at, now());
  return new;
end $$;
create trigger guard before insert on public.shopping_items
  for each row when (current_user = 'authenticated') execute function private.guard_shopping();

-- A trip's packing list.
create table public.checklist_items (
  id uuid primary key default gen_random_uuid(),
  group_id uuid not null references public.houses on delete cascade,
  title text not null check (char_length(title) between 1 and 120),
  note text check (char_length(note) <= 1000),
  added_by uuid not null default auth.uid(),
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  done_at timestamptz check (done_at between '2000-01-01' and '2100-01-01'),
  done_by uuid,
  sort_key bigint not null generated always as identity
);
create index on public.checklist_items (group_id, sort_key);
create unique index checklist_items_identity on public.checklist_items (group_id, id);
alter table public.checklist_items replica identity using index checklist_items_identity;

alter table public.checklist_items enable row level security;
grant select, delete on public.checklist_items to authenticated;
grant insert (id, group_id, title) on public.checklist_items to authenticated;
grant update (title, note, done_at) on public.checklist_items to authenticated;
create policy "members read" on public.checklist_items for select to authenticated
  using (group_id = any ((select private.my_group_ids())::uuid[]));
create policy "travellers add" on public.checklist_items for insert to authenticated
  with check (
    group_id = any ((select private.my_group_ids())::uuid[])
    and exists (select from public.houses where id = group_id and type = 'trip')
  );
create policy "members change" on public.checklist_items for update to authenticated
  using (group_id = any ((select private.my_group_ids())::uuid[]));
create policy "members remove" on public.checklist_items for delete to authenticated
  using (group_id = any ((select private.my_group_ids())::uuid[]));
create trigger limit_rows after insert on public.checklist_items
  for each row when (current_user = 'authenticated') execute function private.limit_rows(1000);
create trigger clean before insert or update on public.checklist_items
  for each row execute function private.clean('title', 'note?+');
create trigger touch before update on public.checklist_items for each row execute function private.touch();

create function private.tick_by_caller() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  new.done_by := case when new.done_at is not null then auth.uid() end;
  return new;
end $$;
create trigger tick before update of done_at on public.checklist_items
  for each row when (new.done_at is distinct from old.done_at) execute function private.tick_by_caller();

-- The request names only the line, so nobody can tell which trip was meant: whoever is on none has been taken off it.
create function private.no_line() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if exists (select from changed) then
    return null;
  elsif exists (
    select from public.houses where id = any ((select private.my_group_ids())::uuid[]) and type = 'trip'
  ) then
    raise exception using errcode = 'WK001', message = 'That item has been deleted.';
  end if;
  raise exception using errcode = '42501', message = 'You’re no longer on this trip.';
end $$;
create trigger no_row_changed after update on public.checklist_items referencing new table as changed
  for each statement when (current_user = 'authenticated') execute function private.no_line();

-- Photos of packed things.
create table public.checklist_comments (
  id uuid primary key default gen_random_uuid(),
  item_id uuid not null references public.checklist_items on delete cascade,
  group_id uuid not null,
  author_id uuid not null,
  photo_path text check (char_length(photo_path) <= 200),
  created_at timestamptz not null default now()
);
create index on public.checklist_comments (item_id, created_at desc);
create index on public.checklist_comments (author_id);

create trigger limit_rows after insert on public.checklist_comments
  for each row when (current_user = 'authenticated') execute function private.limit_rows(500);

alter table public.checklist_comments enable row level security;
grant select, delete on public.checklist_comments to authenticated;
grant insert (id, item_id, group_id, author_id, photo_path) on public.checklist_comments to authenticated;
create policy "members read" on public.checklist_comments for select to authenticated
  using (group_id = any ((select private.my_group_ids())::uuid[]));
create policy "members add" on public.checklist_comments for insert to authenticated
  with check (group_id = any ((select private.my_group_ids())::uuid[]) and author_id = (select auth.uid()));
-- For others this deletes nothing, which the app reads as the refusal.
create policy "the author or an admin removes" on public.checklist_comments for delete to authenticated
  using (
    group_id = any ((select private.my_group_ids())::uuid[])
    and (author_id = (select auth.uid()) or group_id = any ((select private.my_admin_ids())::uuid[]))
  );

create function private.guard_checklist_photo() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if not new.group_id = any (private.my_group_ids()) then
    raise exception using errcode = '42501', message = 'You’re no longer on this trip.';
  elsif not exists (select from public.checklist_items where id = new.item_id and group_id = new.group_id) then
    raise exception using errcode = 'WK001', message = 'That item has been deleted.';
  elsif new.photo_path !~ ('^' || new.group_id || '/' || new.item_id || '/[0-9a-f-]{36}\.jpg$') then
    raise exception using errcode = 'WK002', message = 'That photo couldn’t be attached.';
  end if;
  return new;
end $$;
create trigger guard before insert on public.checklist_comments
  for each row when (current_user = 'authenticated') execute function private.guard_checklist_photo();
create trigger file_gone after update or delete on public.checklist_comments
  for each row execute function private.file_gone('checklist', 'photo_path');

-- Undoing "clear": the meal comes back as it was, whoever had added it.
create function private.restore_house_meal(
  p_id uuid, p_house uuid, p_date date, p_description text, p_added_by uuid, p_updated_by uuid,
  p_created_at timestamptz, p_updated_at timestamptz
) returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform private.need_member(p_house);
  if not private.was_member(p_house, p_added_by)
    or (p_updated_by is not null and not private.was_member(p_house, p_updated_by))
  then
    raise exception using errcode = 'WE012', message = 'That person isn’t in this group yet.';
  elsif exists (select from public.house_meals where id = p_id and house_id = p_house) then
    return;
  end if;
  insert into public.house_meals
    (id, house_id, meal_date, description, added_by, updated_by, created_at, updated_at)
  values (
    p_id, p_house, p_date, p_description, p_added_by, p_updated_by,
    least(p_created_at, now()), least(p_updated_at, now())
  );
end $$;
create function public.restore_house_meal(
  p_id uuid, p_house uuid, p_date date, p_description text, p_added_by uuid, p_updated_by uuid,
  p_created_at timestamptz, p_updated_at timestamptz
) returns void
language sql set search_path = '' begin atomic
  select private.restore_house_meal(
    p_id, p_house, p_date, p_description, p_added_by, p_updated_by, p_created_at, p_updated_at
  );
end;

-- Changes days away of which some may lie in a closed settle-up: those up to the given day stay as they are, the new
-- days follow in a row of their own. What a housemate has made of them since the user looked is not taken back.
create function private.change_absence(
  p_absence uuid, p_locked_through date, p_user uuid, p_start date, p_end date, p_seen timestamptz
) returns void
language plpgsql security definer set search_path = '' as $$
declare
  me constant uuid := private.me();
  person constant uuid := (private.present_people(array[p_user]))[1];
  stored public.absences;
begin
  select * into stored from public.absences where id = p_absence for update;
  if stored.id is null or private.role_in(stored.house_id, me) is null then
    raise exception using errcode = '42501', message = 'That time away is no longer there.';
  elsif (stored.user_id <> me or person <> me) and private.role_in(stored.house_id, me) <> 'admin' then
    raise exception using errcode = '42501', message = 'You can only change your own time away.';
  elsif not private.was_member(stored.house_id, person) then
    raise exception using errcode = '42501', message = 'That person isn’t in this house.';
  elsif p_start <= p_locked_through then
    raise exception using errcode = '23514', message = 'Those days are settled up already.';
  end if;

  if exists (
    select from public.absences where house_id = stored.house_id and user_id = person and away_start = p_start
      and away_end is not distinct from p_end and stored.away_end = p_locked_through
  ) then
    return; -- saved already: the answer was lost
  elsif stored.updated_at <> p_seen then
    raise exception using errcode = 'WA002',
      message = 'This absence has changed meanwhile. Look at it again first.';
  end if;

  if p_locked_through is null or stored.away_start > p_locked_through then
    update public.absences set user_id = person, away_start = p_start, away_end = p_end, updated_at = now()
    where id = stored.id;
    return;
  end if;
  update public.absences set away_end = p_locked_through, updated_at = now()
  where id = stored.id and (away_end is null or away_end > p_locked_through);
  insert into public.absences (house_id, user_id, away_start, away_end, created_by)
  values (stored.house_id, person, p_start, p_end, me);
end $$;
create function public.change_absence(
  p_absence uuid, p_locked_through date, p_user uuid, p_start date, p_end date, p_seen timestamptz default null
) returns void
language sql set search_path = ''
begin atomic select private.change_absence(p_absence, p_locked_through, p_user, p_start, p_end, p_seen); end;

grant execute on function
  private.restore_house_meal, public.restore_house_meal, private.change_absence, public.change_absence
to authenticated;
