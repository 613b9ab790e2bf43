-- The inbox: one row per person and subject. Rows are made by the backend alone.
create table public.notifications (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null,
  house_id uuid,
  kind text not null,
  title text not null check (char_length(title) <= 120),
  body text not null check (char_length(body) <= 500),
  path text, -- the screen it opens
  actor_id uuid,
  created_at timestamptz not null default now(),
  read_at timestamptz,
  event_key text, -- its subject: while unread, news of the same subject refreshes the row
  subject_at timestamptz -- the state it shows
);
create unique index notifications_unread_subject on public.notifications (user_id, event_key)
  where read_at is null and event_key is not null;
create index on public.notifications (user_id, created_at desc);
create index notifications_unread on public.notifications (user_id) where read_at is null;
create index notifications_subject on public.notifications (event_key) where read_at is null;

alter table public.notifications enable row level security;
grant select on public.notifications to authenticated;
grant update (read_at) on public.notifications to authenticated;
create policy "own" on public.notifications for select to authenticated using (user_id = (select auth.uid()));
create policy "own reading" on public.notifications for update to authenticated using (user_id = (select auth.uid()));

create function private.guard_reading() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  new.read_at := coalesce(old.read_at, new.read_at); -- what was read stays read, since the first time
  return new;
end $$;
create trigger guard before update on public.notifications
  for each row when (current_user = 'authenticated') execute function private.guard_reading();

-- Messages from the maker to everybody.
create table public.announcements (
  id uuid primary key default gen_random_uuid(),
  kind text not null check (kind in ('announcement', 'news')),
  title text,
  body text not null check (body <> ''),
  link text,
  created_at timestamptz not null default now(),
  request_id uuid not null unique,
  sent_by uuid,
  people integer not null default 0,
  phones integer not null default 0
);
create index on public.announcements (created_at desc);

alter table public.announcements enable row level security;
grant select on public.announcements to authenticated;
create policy "everybody reads" on public.announcements for select to authenticated using (true);

create table public.announcement_reactions (
  announcement_id uuid references public.announcements on delete cascade,
  user_id uuid,
  emoji text check (emoji in ('👍', '❤️', '😂', '🎉', '😮', '😢', '🙏', '🔥')),
  primary key (announcement_id, user_id, emoji)
);

alter table public.announcement_reactions enable row level security;
grant select, insert, delete on public.announcement_reactions to authenticated;
create policy "own" on public.announcement_reactions for select to authenticated
  using (user_id = (select auth.uid()));
create policy "own reaction" on public.announcement_reactions for insert to authenticated
  with check (user_id = (select auth.uid()));
create policy "own removal" on public.announcement_reactions for delete to authenticated
  using (user_id = (select auth.uid()));

-- Banners, offers and the roadmap are kept by hand, with the rights of `service_role`.

create table public.service_notices (
  id uuid primary key default gen_random_uuid(),
  title text,
  message text not null check (btrim(message) <> ''),
  tone text not null default 'info',
  link_url text,
  link_label text,
  starts_at timestamptz not null default now(),
  ends_at timestamptz,
  dismissible boolean not null default true,
  created_at timestamptz not null default now(),
  active boolean not null default true
);

alter table public.service_notices enable row level security;
grant select on public.service_notices to authenticated;
create policy "everybody reads" on public.service_notices for select to authenticated using (true);

create table public.offers (
  id uuid primary key default gen_random_uuid(),
  title text not null,
  merchant text not null,
  blurb text,
  image_url text,
  link_url text,
  cta_label text,
  availability text not null default 'both' check (availability in ('online', 'in_store', 'both')),
  ends_on date,
  details text[],
  sort integer not null default 0,
  created_at timestamptz not null default now()
);

alter table public.offers enable row level security;
grant select on public.offers to authenticated;
create policy "everybody reads" on public.offers for select to authenticated using (true);

create table public.roadmap_items (
  id text primary key default gen_random_uuid(),
  title text not null,
  icon text not null,
  status text not null default 'planned' check (status in ('shipped', 'building', 'planned')),
  note text,
  about text[],
  sort integer not null default 0
);

alter table public.roadmap_items enable row level security;
grant select on public.roadmap_items to authenticated;
create policy "everybody reads" on public.roadmap_items for select to authenticated using (true);

-- Conversations with the support team. Staff read them through the edge function "support-admin".
create table public.support_threads (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null,
  kind text not null,
  created_at timestamptz not null default now(),
  last_message_at timestamptz not null default now(),
  last_team_at timestamptz,
  seen_at timestamptz,
  done_at timestamptz,
  old_feedback boolean not null default false,
  waiting boolean not null default true -- from a message of the user until an answer or "done"
);
create index on public.support_threads (user_id, last_message_at desc);
create index on public.support_threads (waiting desc, last_message_at desc, id);

alter table public.support_threads enable row level security;
grant select on public.support_threads to authenticated;
create policy "own" on public.support_threads for select to authenticated using (user_id = (select auth.uid()));

create table public.support_messages (
  id uuid primary key,
  thread_id uuid not null references public.support_threads on delete cascade,
  author text not null check (author in ('user', 'team')),
  body text not null default '' check (char_length(body) <= 4000),
  attachment_paths text[] not null default '{}' check (cardinality(attachment_paths) <= 3),
  created_at timestamptz not null default now(),
  app_version text check (char_length(app_version) <= 60),
  platform text check (char_length(platform) <= 60),
  sent_by uuid
);
create index on public.support_messages (thread_id, created_at desc);

alter table public.support_messages enable row level security;
grant select on public.support_messages to authenticated;
create policy "own threads" on public.support_messages for select to authenticated
  using (thread_id = any ((select private.my_thread_ids())::uuid[]));

-- How a receipt was read and what was saved, sent with the user's consent.
create table public.scan_reports (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null,
  house_id uuid,
  expense_id uuid,
  source text not null check (source in ('textract', 'claude', 'device')),
  reason text not null check (reason in ('mismatch', 'rescued', 'corrected')),
  photo_path text,
  lines jsonb not null,
  scanned jsonb not null,
  corrected jsonb not null,
  app_version text check (char_length(app_version) <= 60),
  platform text check (char_length(platform) <= 60),
  created_at timestamptz not null default now(),
  sent_at timestamptz,
  check (octet_length(lines::text) + octet_length(scanned::text) + octet_length(corrected::text) <= 200000)
);
create index on public.scan_reports (user_id);

alter table public.scan_reports enable row level security;
grant select on public.scan_reports to authenticated;
grant insert (
  user_id, house_id, expense_id, source, reason, photo_path, lines, scanned, corrected, app_version, platform
) on public.scan_reports to authenticated;
create policy "own" on public.scan_reports for select to authenticated using (user_id = (select auth.uid()));
create policy "own reports" on public.scan_reports for insert to authenticated
  with check (
    user_id = (select auth.uid())
    and (photo_path is null or photo_path ~ ('^' || (select auth.uid()) || '/[0-9a-f-]{36}\.jpg$'))
  );
