-- Schema `public` is what the app can call and read; `private` is everything else and is not exposed.
--
-- A function of the app is written twice. The work is done in `private`, with the owner's rights, so it checks
-- the caller itself; `public` has a thin wrapper of the same name. New functions belong to nobody until granted:
--
--   create function private.rename_thing(p_thing uuid, p_name text) returns text
--   language plpgsql security definer set search_path = '' as $$
--   declare
--     me constant uuid := private.me();
--   begin
--     …
--     raise exception using errcode = 'WX001', message = 'The sentence that the phone shows.';
--   end $$;
--
--   create function public.rename_thing(p_thing uuid, p_name text) returns text
--   language sql set search_path = '' begin atomic select private.rename_thing(p_thing, p_name); end;
--
--   grant execute on function private.rename_thing, public.rename_thing to authenticated;
--
-- Functions that answer `table (…)` end in `select * from private.f(…)`. Functions that only read are `stable`, twice.
-- Tables: revoked from everybody by default too; each states its own grants, then its policies. A guard is a row
-- trigger `when (current_user = 'authenticated')`: it runs for the app's own table writes, never for functions.
--
-- Rows are locked in one order, so that no two calls wait for each other: what somebody does about their groups
-- (`hold_person`), groups by id, what stands in them, profiles by id (`hold_pair`), split bills, ledgers by id, and
-- invitations last.
--
-- Where a table stands:
--
--   foundation: tries, claim_codes, friend_codes, events, file_trash, old_receipts, reserved_usernames, user_reports
--   people: profiles, profile_addresses, payids, friendships, app_admins, push_tokens
--   groups: houses, house_members, house_invites, member_photos, shared_assets, asset_contributions
--   expenses: expenses, expense_splits, expense_items, expense_edits, late_joins, expense_history, expense_resplits,
--     expense_comments, absences, nudges
--   settle_up: settlements, settlement_transfers, settlement_reopens
--   ledger: personal_friends, personal_splits, personal_split_shares, personal_split_items, personal_entries,
--     personal_invites, personal_unlinks, ledger_reminders
--   house_life: house_alerts, house_alert_views, house_alert_reactions, house_meals, rosters, roster_completions,
--     shopping_items, checklist_items, checklist_comments
--   news: notifications, rings
--   support: support_threads, support_messages, scan_reports
--   announcements: announcements, announcement_reactions, service_notices, offers, roadmap_items

create schema private;

-- Compiling a statement would take longer than any of the app's questions takes to answer.
do $$ begin execute format('alter database %I set jit = off', current_database()); end $$;

alter default privileges revoke execute on functions from public;
alter default privileges in schema public revoke execute on functions from anon, authenticated;
alter default privileges in schema public revoke all on tables from anon, authenticated;
alter default privileges in schema public grant select, insert, update, delete on tables to service_role;

-- Who is asking

-- Also for policies: a session outlives its deleted account for up to an hour.
create function private.me() returns uuid
language plpgsql stable security definer set search_path = '' as $$
declare
  caller uuid;
begin
  select id into caller from public.profiles
  where id = (select auth.uid()) and deleted_at is null and not is_placeholder;
  if caller is null then
    raise exception using errcode = '42501', message = 'Sign in to go on.';
  end if;
  return caller;
end $$;

create function private.my_group_ids() returns uuid[]
language plpgsql stable security definer set search_path = '' as $$
begin
  return array(select house_id from public.house_members where user_id = (select auth.uid()) and left_at is null);
end $$;

create function private.my_admin_ids() returns uuid[]
language plpgsql stable security definer set search_path = '' as $$
begin
  return array(
    select house_id from public.house_members
    where user_id = (select auth.uid()) and left_at is null and role = 'admin'
  );
end $$;

-- People who left a group stay readable to it: its history names them.
create function private.my_people() returns uuid[]
language plpgsql stable security definer set search_path = '' as $$
declare
  caller constant uuid := auth.uid();
begin
  return array(
    select caller where caller is not null
    union
    select user_id from public.house_members where house_id = any ((select private.my_group_ids())::uuid[])
    union
    select addressee_id from public.friendships where requester_id = caller and status = 'accepted'
    union
    select requester_id from public.friendships where addressee_id = caller and status = 'accepted'
    union
    select linked_user_id from public.personal_friends where owner_id = caller and linked_user_id is not null
  );
end $$;

-- The caller's own ledger rows, and the other side's row of each shared ledger.
create function private.my_ledger_rows() returns uuid[]
language plpgsql stable security definer set search_path = '' as $$
begin
  return array(
    select id from public.personal_friends where owner_id = (select auth.uid())
    union
    select linked_friend_id from public.personal_friends
    where owner_id = (select auth.uid()) and linked_friend_id is not null
  );
end $$;

create function private.my_split_ids() returns uuid[]
language plpgsql stable security definer set search_path = '' as $$
begin
  return array(
    select id from public.personal_splits where owner_id = (select auth.uid())
    union
    select split_id from public.personal_split_shares where user_id = (select auth.uid())
  );
end $$;

create function private.my_thread_ids() returns uuid[]
language plpgsql stable security definer set search_path = '' as $$
begin
  return array(select id from public.support_threads where user_id = (select auth.uid()));
end $$;

grant execute on function
  private.me, private.my_group_ids, private.my_admin_ids, private.my_people,
  private.my_ledger_rows, private.my_split_ids, private.my_thread_ids
to authenticated;

-- "admin", "member", or null for somebody who is not in the group now.
create function private.role_in(p_group uuid, p_user uuid) returns text
language plpgsql stable security definer set search_path = '' as $$
begin
  return (select role from public.house_members where house_id = p_group and user_id = p_user and left_at is null);
end $$;

-- An account's confirmed address.
create function private.email_of(p_user uuid) returns text
language sql stable security definer set search_path = '' as $$
  select lower(email) from auth.users where id = p_user and email_confirmed_at is not null
$$;

create function private.my_email() returns text
language sql stable security definer set search_path = '' as $$
  select private.email_of(auth.uid())
$$;

create function private.account_of(p_email text) returns uuid
language plpgsql stable security definer set search_path = '' as $$
begin
  return (
    select person.id from auth.users account join public.profiles person on person.id = account.id
    where account.email = lower(btrim(p_email)) and account.email_confirmed_at is not null
      and person.deleted_at is null
  );
end $$;

-- A moment as the clock of somebody's phone shows it, by the zone of the one registered last.
create function private.local_time(p_user uuid, p_at timestamptz) returns timestamp
language plpgsql stable security definer set search_path = '' as $$
declare
  zone text;
begin
  select timezone into zone from public.push_tokens
  where user_id = p_user and timezone is not null
  order by updated_at desc limit 1;
  return p_at at time zone coalesce(zone, 'Australia/Sydney');
end $$;

-- The day it is for the caller.
create function private.local_day(p_at timestamptz default now()) returns date
language plpgsql stable security definer set search_path = '' as $$
begin
  return private.local_time(auth.uid(), p_at)::date;
end $$;
grant execute on function private.local_day to authenticated;

-- The same as the phone itself says it. No time zone is more than a day away from UTC.
create function private.phone_day(p_day date) returns date
language sql stable security definer set search_path = '' as $$
  select least(greatest(coalesce(p_day, private.local_day()), utc_day - 1), utc_day + 1)
  from (select (now() at time zone 'utc')::date as utc_day) clock
$$;

-- Whether a day may have begun for somebody. Phones offer from that day on what depends on it.
create function private.has_begun(p_day date) returns boolean
language sql stable set search_path = '' as $$ select p_day <= (now() at time zone 'utc')::date + 1 $$;

-- Whether something done once a day has been done today: when, and on which day of the phone that did it. The day is
-- the phone's word, so some hours have to pass too.
create function private.is_today(p_at timestamptz, p_on date, p_today date) returns boolean
language sql stable security definer set search_path = '' as $$
  select coalesce(p_on >= private.phone_day(p_today) or p_at > now() - interval '6 hours', false)
$$;

-- Limits

create table private.tries (
  key text,
  slot bigint, -- second since 1970 at which the counted span began
  n integer not null default 1,
  primary key (key, slot)
);

-- Counts one call, or as many as it stands for; false when there were too many of this key in the running span of time.
create function private.tries(p_key text, p_most integer, p_seconds integer, p_count integer default 1) returns boolean
language plpgsql security definer set search_path = '' as $$
declare
  span constant bigint := floor(extract(epoch from now()) / p_seconds) * p_seconds;
  counted integer;
begin
  insert into private.tries as t (key, slot, n) values (p_key || '/' || p_seconds, span, p_count)
  on conflict (key, slot) do update set n = t.n + p_count
  returning n into counted;
  return counted <= p_most;
end $$;

-- How many were counted in the running span of time.
create function private.tried(p_key text, p_seconds integer) returns integer
language sql stable security definer set search_path = '' as $$
  select coalesce(sum(n), 0)::integer from private.tries
  where key = p_key || '/' || p_seconds
    and slot = floor(extract(epoch from now()) / p_seconds)::bigint * p_seconds
$$;

-- Counts one call of the signed-in caller and refuses it when there were too many.
create function private.limit_calls(
  p_what text, p_most integer, p_seconds integer,
  p_message text default 'Too many tries — wait a little and try again.', p_count integer default 1
) returns void
language plpgsql security definer set search_path = '' as $$
begin
  if not private.tries(p_what || ':' || auth.uid(), p_most, p_seconds, p_count) then
    raise exception using errcode = 'WR001', message = p_message;
  end if;
end $$;

-- After insert: how many rows of a table one person adds in a day, far above any honest use; argument: the number. Others'
-- phones read them all, and so do settling up, leaving and taking over a spot.
create function private.limit_rows() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform private.limit_calls(
    tg_table_name, tg_argv[0]::integer, 86400, 'That’s a lot for one day. Try again tomorrow.'
  );
  return null;
end $$;

-- Lines of receipts, of a group's and of bills with friends: taking over a spot and leaving a ledger go through them all.
create function private.limit_lines(p_items jsonb) returns void
language sql security definer set search_path = '' as $$
  select private.limit_calls(
    'lines', 10000, 86400, 'Too many receipt lines today.', coalesce(jsonb_array_length(p_items), 0)
  )
$$;

-- A refusal that keeps what the call has written: the client reads this answer as an error like any other.
create function private.answer_error(p_code text, p_message text) returns jsonb
language plpgsql security definer set search_path = '' as $$
begin
  perform set_config('response.status', '400', true);
  return jsonb_build_object('code', p_code, 'message', p_message, 'details', null, 'hint', null);
end $$;

-- Codes are short, so guessing is limited: functions that take one ask `guessed_too_often` first, count each unknown
-- code with `wrong_code`, and refuse with `answer_error`, because `raise` would take the count back.

-- Whose guesses are counted together: an account, or the address of somebody signed out. One line of IPv6 has 2^64.
create function private.guesser() returns text
language plpgsql stable security definer set search_path = '' as $$
declare
  headers constant json := nullif(current_setting('request.headers', true), '');
  address constant text := regexp_replace(
    coalesce(headers ->> 'cf-connecting-ip', btrim(regexp_replace(headers ->> 'x-forwarded-for', '^.*,', ''))),
    '^::ffff:', '', 'i'
  );
begin
  return coalesce(
    auth.uid()::text,
    case when address like '%:%' then text(network(set_masklen(address::inet, 64))) else address end,
    'unknown'
  );
exception when invalid_text_representation then
  return address;
end $$;

-- All who are signed out have a number for the day together, beyond which only those are answered who have hardly guessed.
create function private.guessed_too_often() returns boolean
language plpgsql security definer set search_path = '' as $$
declare
  guesser constant text := 'code:' || private.guesser();
begin
  -- One guess after the other, or two hundred sent at once would all be looked up before the first is counted.
  perform pg_advisory_xact_lock(hashtextextended(guesser, 0));
  return private.tried(guesser, 60) >= 20
    or private.tried(guesser, 3600) >= case when auth.uid() is null then 200 else 100 end
    or auth.uid() is null and private.tried('code:signed out', 86400) >= 5000 and private.tried(guesser, 86400) >= 3;
end $$;

create function private.wrong_code() returns void
language plpgsql security definer set search_path = '' as $$
declare
  guesser constant text := 'code:' || private.guesser();
begin
  perform private.tries(guesser, 0, 60);
  perform private.tries(guesser, 0, 3600);
  if auth.uid() is null then
    perform private.tries(guesser, 0, 86400);
    perform private.tries('code:signed out', 0, 86400);
  end if;
end $$;

-- With such a code somebody takes over a spot. Each spot has one that works; whoever asks again gets the same.
create table private.claim_codes (
  code text primary key,
  profile_id uuid not null,
  house_id uuid not null,
  created_by uuid not null,
  expires_at timestamptz not null,
  claimed_at timestamptz
);
create index on private.claim_codes (profile_id);

-- The ledger adds the reference to its invitations.
create table private.friend_codes (
  invite_id uuid primary key,
  code text not null unique
);

-- An unused code: "house" and "trip" to join one, "claim" for a placeholder's spot, "friend" for a shared ledger.
create function private.new_code(p_kind text) returns text
language plpgsql security definer set search_path = '' as $$
<<candidate>>
declare
  letters constant text := '23456789ABCDEFGHJKMNPQRSTVWXYZ';
  digits text;
  number bigint;
  code text;
begin
  loop
    digits := left(replace(gen_random_uuid()::text, '-', ''), 12); -- the random digits before the version
    case p_kind
      when 'house', 'trip' then
        -- A house's scanners look for six.
        code := upper(left(digits, case p_kind when 'house' then 6 else 8 end));
        exit when not exists (select from public.houses where invite_code = code);
      when 'friend' then
        code := upper(left(digits, 8));
        exit when not exists (select from private.friend_codes f where f.code = candidate.code);
      when 'claim' then
        number := ('x' || digits)::bit(48)::bigint;
        code := '';
        for i in 1..8 loop
          code := code || substr(letters, (number % 30)::integer + 1, 1);
          number := number / 30;
        end loop;
        exit when not exists (select from private.claim_codes c where c.code = candidate.code);
    end case;
  end loop;
  return code;
end $$;

-- What people must be told is written in the transaction that does it; the edge function "push" delivers it.

create table private.events (
  id bigint generated always as identity primary key,
  event text not null,
  subject uuid not null,
  house_id uuid,
  actor uuid,
  data jsonb not null default '{}',
  created_at timestamptz not null default clock_timestamp(), -- after the rows that it tells of
  due_at timestamptz not null default now(),
  taken_at timestamptz,
  done_at timestamptz,
  tries integer not null default 0,
  -- Whose turn it is when many wait: everybody's own events, and those of the backend itself.
  queue uuid not null generated always as (coalesce(actor, '00000000-0000-0000-0000-000000000000')) stored
);
-- Of all events: if it held only those that wait, the database would take it for the next index's questions too.
create index on private.events (subject);
create index on private.events (queue, due_at) where done_at is null;

create function private.emit(
  p_event text, p_subject uuid, p_group uuid default null, p_actor uuid default auth.uid(),
  p_data jsonb default '{}', p_due_at timestamptz default now()
) returns void
language sql security definer set search_path = '' as $$
  insert into private.events (event, subject, house_id, actor, data, due_at)
  values (p_event, p_subject, p_group, p_actor, coalesce(p_data, '{}'), p_due_at)
$$;

-- Has unread news say how things are now: once, however much is changed together.
create function private.recheck(p_event text, p_subject uuid, p_group uuid, p_about jsonb default '{}') returns void
language sql security definer set search_path = '' as $$
  select private.emit(p_event, p_subject, p_group, p_data => wanted)
  from (select p_about || '{"recheck": true}') one (wanted)
  where not exists (
    select from private.events
    where subject = p_subject and event = p_event and house_id = p_group and data = wanted
      and created_at >= now() and taken_at is null
  )
$$;

-- After insert: tells the event of the first argument; the second names the column of the person who did it.
create function private.tell() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  written constant jsonb := to_jsonb(new);
begin
  perform private.emit(tg_argv[0], new.id, (written ->> 'house_id')::uuid, (written ->> tg_argv[1])::uuid);
  return null;
end $$;

-- What is unread about the row goes. Its key in the inboxes is made of the argument and its id.
create function private.row_untold() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform private.untell(tg_argv[0] || ':' || old.id);
  return null;
end $$;

-- The same for what can be brought back for a moment: looks again after the time in which people tap "Undo". The second
-- argument is the event that told of it, the third the column of whoever did it.
create function private.row_untold_later() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform private.emit(
    tg_argv[1], old.id, old.house_id, (to_jsonb(old) ->> tg_argv[2])::uuid,
    jsonb_build_object('recheck', true, 'key', tg_argv[0] || ':' || old.id), now() + interval '15 seconds'
  );
  return null;
end $$;

-- Files: a row that stops naming one puts it into the trash, and a job removes it from the storage.

create table private.file_trash (
  bucket text,
  path text,
  reason text not null,
  created_at timestamptz not null default now(),
  tries integer not null default 0,
  primary key (bucket, path)
);

-- Receipts replaced by a newer photo, kept for the history until the next settle-up.
create table private.old_receipts (
  path text primary key,
  expense_id uuid not null,
  created_at timestamptz not null default now()
);
create index on private.old_receipts (expense_id);

create function private.trash(p_bucket text, p_path text, p_reason text) returns void
language sql security definer set search_path = '' as $$
  insert into private.file_trash (bucket, path, reason)
  select p_bucket, p_path, p_reason where p_path is not null
  on conflict do nothing
$$;

-- The id that a file's path has as its first or second folder; null when there is none.
create function private.folder_id(p_path text, p_place integer) returns uuid
language sql immutable parallel safe set search_path = '' as $$
  select case when split_part(p_path, '/', p_place) ~ '^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$'
    then split_part(p_path, '/', p_place)::uuid end
$$;

-- The files of one group or person: those whose path begins with its id.
create function private.files_of(p_folder uuid, p_buckets text[])
returns table (bucket_id text, name text, owner_id text)
language plpgsql stable security definer set search_path = '' as $$
begin
  -- In PL/pgSQL the beginning is known when this is planned, and so looked up in the index.
  return query
    select file.bucket_id, file.name, file.owner_id from storage.objects file
    where file.bucket_id = any (p_buckets) and file.name like p_folder || '/%';
end $$;

create function private.file_named(p_bucket text, p_path text) returns boolean
language plpgsql stable security definer set search_path = '' as $$
begin
  return case p_bucket
    when 'receipts' then
      exists (select from public.expenses where receipt_path = p_path)
      or exists (select from public.expense_edits where photo_path = p_path and status = 'pending')
      or exists (select from private.old_receipts where path = p_path)
    when 'personal' then
      exists (select from public.personal_entries where photo_path = p_path)
      or exists (select from public.personal_splits where photo_path = p_path)
      or exists (
        select from public.personal_friends where owner_id = private.folder_id(p_path, 1) and avatar_path = p_path
      )
    when 'avatars' then
      exists (select from public.profiles where id = private.folder_id(p_path, 1) and avatar_url is not null)
    when 'member-photos' then
      exists (select from public.member_photos where house_id = private.folder_id(p_path, 1) and path = p_path)
    when 'checklist' then
      exists (
        select from public.checklist_comments where item_id = private.folder_id(p_path, 2) and photo_path = p_path
      )
    when 'feedback' then
      exists (
        select from public.support_messages message join public.support_threads thread on thread.id = thread_id
        where user_id = private.folder_id(p_path, 1) and p_path = any (attachment_paths)
      )
    when 'scan-reports' then
      exists (select from public.scan_reports where user_id = private.folder_id(p_path, 1) and photo_path = p_path)
    else false
  end;
end $$;
grant execute on function private.folder_id, private.file_named to authenticated;

-- After update and delete; arguments: bucket, column with the path.
create function private.file_gone() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  gone constant text := to_jsonb(old) ->> tg_argv[1];
begin
  if gone is not null and not private.file_named(tg_argv[0], gone) then
    perform private.trash(tg_argv[0], gone, tg_table_name);
  end if;
  return null;
end $$;

-- Triggers that several tables share

-- Before insert: fills `house_id` from the parent row; arguments: parent table, column that names the parent.
create function private.copy_group() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  execute format('select house_id from public.%I where id = ($1).%I', tg_argv[0], tg_argv[1])
  into new.house_id using new;
  if new.house_id is null then
    raise exception using errcode = '23503', message = 'That is no longer there.';
  end if;
  return new;
end $$;

create function private.touch() returns trigger
language plpgsql set search_path = '' as $$
begin
  new.updated_at := now();
  return new;
end $$;

create function private.trimmed(p_text text) returns text
language sql immutable parallel safe set search_path = '' as $$
  select btrim(p_text, E' \t\n\r\f\u000b\u00a0\u2007\u2009\u202f\u3000\ufeff')
$$;

create function private.one_line(p_text text) returns text
language sql immutable parallel safe set search_path = '' as $$
  select private.trimmed(regexp_replace(p_text, E'[\\s\u0085\u2028\u2029]+', ' ', 'g'))
$$;

-- Also for what was pasted with more around it, "ada@example.com," say: no mail would arrive.
create function private.is_email(p_address text) returns boolean
language sql immutable parallel safe set search_path = '' as $$
  select coalesce(char_length(p_address) <= 254
    and p_address ~ '^[^\s@,;:<>()"]+@([^\s@,;:<>()".]+\.)+[^\s@,;:<>()".]+$', false)
$$;

-- What some people, given as [{id, name, username}], are called among each other: {id: name}. The phone's `shortNames`
-- does the same; the cases in which both have to agree are in src/money/shared-cases.json.
create function private.short_names(p_people jsonb) returns jsonb
language sql immutable set search_path = '' as $$
  select jsonb_object_agg(id, case
    when same_first = 1 then first
    when same_initial = 1 then initialled
    when same_whole > 1 and username is not null then '@' || username
    else whole
  end)
  from (
    select *,
      count(*) over (partition by lower(first)) as same_first,
      count(*) over (partition by lower(initialled)) as same_initial,
      count(*) over (partition by lower(whole)) as same_whole
    from jsonb_to_recordset(p_people) person (id text, name text, username text)
      cross join lateral (select coalesce(private.trimmed(name), '') as whole) trimmed
      cross join lateral (
        select coalesce(substring(whole from '^(?:Seat \d+|Former housemate|Hovi member|\S+)'), '') as first
      ) beginning
      cross join lateral (
        select concat(first, ' ' || substring(substr(whole, length(first) + 1) from '\s([[:alpha:]])\S*$') || '.')
          as initialled
      ) middle
  ) forms
$$;

-- Before insert and update: trims the named texts and puts them on one line. A "?" after the name marks an optional one,
-- where blank is null; a "+" one that keeps its lines.
create function private.clean() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  written constant jsonb := to_jsonb(new);
  cleaned jsonb := '{}';
  field text;
  value text;
begin
  foreach field in array tg_argv loop
    value := written ->> rtrim(field, '?+');
    value := case when field like '%+%' then private.trimmed(value) else private.one_line(value) end;
    if field like '%?%' then
      value := nullif(value, '');
    end if;
    cleaned := cleaned || jsonb_build_object(rtrim(field, '?+'), value);
  end loop;
  return jsonb_populate_record(new, cleaned);
end $$;

-- After an update or delete by the app: refuses it when it met no row, where the app would take silence for success.
-- Statement trigger with its rows as `changed`; arguments: code, message.
create function private.no_row() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if not exists (select from changed) then
    raise exception using errcode = tg_argv[0], message = tg_argv[1];
  end if;
  return null;
end $$;

-- Names nobody may take, and reports about people

create table private.reserved_usernames (
  name text primary key
);

create table private.user_reports (
  id uuid primary key default gen_random_uuid(),
  reporter uuid not null,
  reported uuid not null,
  reason text not null,
  details text,
  created_at timestamptz not null default now(),
  sent_at timestamptz
);
create index on private.user_reports (created_at) where sent_at is null;
