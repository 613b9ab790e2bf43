-- Messages from the maker to everybody.
create table public.announcements (
  id uuid primary key default gen_random_uuid(),
  kind text not null check (kind in ('announcement', 'news')),
  title text check (char_length(title) <= 120),
  body text not null check (char_length(body) between 1 and 500),
  link text check (char_length(link) <= 500),
  created_at timestamptz not null default now(),
  request_id uuid not null unique,
  sent_by uuid,
  people integer not null default 0 check (abs(people) <= 1000000000), -- who have it in their inbox
  phones integer not null default 0 check (abs(phones) <= 1000000000), -- that the push service took it for
  -- It goes to people in the order of their ids: how far it has come into the inboxes, and to the phones.
  inboxes_to uuid not null default '00000000-0000-0000-0000-000000000000',
  phones_to uuid not null default '00000000-0000-0000-0000-000000000000',
  done_at timestamptz
);
create index on public.announcements (created_at desc);

alter table public.announcements enable row level security;
grant select (id, kind, title, body, link, created_at) on public.announcements to authenticated;
create policy "everybody reads" on public.announcements for select to authenticated using (true);
create trigger untold after delete on public.announcements
  for each row execute function private.row_untold('announcement');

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

create function private.announcement_reaction_counts(p_ids uuid[])
returns table (announcement_id uuid, emoji text, n bigint, mine boolean)
language plpgsql stable security definer set search_path = '' as $$
declare
  me constant uuid := private.me();
begin
  return query
    select r.announcement_id, r.emoji, count(*), bool_or(r.user_id = me) from public.announcement_reactions r
    where r.announcement_id = any (p_ids[1:100])
    group by r.announcement_id, r.emoji order by count(*) desc, r.emoji collate "C";
end $$;
create function public.announcement_reaction_counts(p_ids uuid[])
returns table (announcement_id uuid, emoji text, n bigint, mine boolean)
language sql stable set search_path = '' begin atomic select * from private.announcement_reaction_counts(p_ids); end;
grant execute on function private.announcement_reaction_counts, public.announcement_reaction_counts to authenticated;

-- With `p_dry` only counts whom it would reach: {people, phones}. Else answers the id; a repeated request has that of the
-- first.
create function public.svc_announce(
  p_caller uuid, p_request uuid, p_kind text, p_title text, p_body text, p_link text, p_dry boolean
) returns jsonb
language plpgsql security definer set search_path = '' as $$
begin
  perform private.need_staff(p_caller);
  if p_dry then
    return (
      select jsonb_build_object(
        'people', count(distinct person.id),
        'phones', count(phone.token) filter (where p_kind <> 'news' or person.news_push)
      )
      from public.profiles person left join public.push_tokens phone on phone.user_id = person.id
      where not person.is_placeholder and person.deleted_at is null
    );
  end if;
  insert into public.announcements (kind, title, body, link, request_id, sent_by)
  values (p_kind, nullif(private.trimmed(p_title), ''), private.trimmed(p_body), p_link, p_request, p_caller)
  on conflict (request_id) do nothing;
  return (select jsonb_build_object('id', id) from public.announcements where request_id = p_request);
end $$;

-- Takes this announcement a step further, or one that its sender has left unfinished: into some thousand inboxes and, when
-- everybody has it there, to some phones, answered as `pushes`. Null when there is nothing left to do.
create function public.svc_announce_on(p_id uuid) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  sent public.announcements;
  batch uuid[];
  written integer;
begin
  select * into sent from public.announcements
  where done_at is null and (id = p_id or p_id is null and created_at < now() - interval '1 minute')
  order by created_at limit 1 for update;
  if sent.id is null then
    return null;
  end if;

  batch := array(select id from public.profiles where id > sent.inboxes_to order by id limit 5000);
  if batch <> '{}' then
    insert into public.notifications (user_id, kind, title, body, path, event_key, subject_at)
    select
      id, sent.kind, coalesce(sent.title, case sent.kind when 'news' then 'News' else 'From Hovi' end), sent.body,
      '/announcement/' || sent.id, 'announcement:' || sent.id, sent.created_at
    from public.profiles where id = any (batch) and not is_placeholder and deleted_at is null;
    get diagnostics written = row_count;
    update public.announcements set people = people + written, inboxes_to = batch[cardinality(batch)] where id = sent.id;
    return jsonb_build_object('id', sent.id, 'pushes', null);
  end if;

  batch := array(select distinct user_id from public.push_tokens where user_id > sent.phones_to order by user_id limit 100);
  update public.announcements set
    phones_to = coalesce(batch[cardinality(batch)], phones_to), done_at = case when batch = '{}' then now() end
  where id = sent.id;
  return jsonb_build_object('id', sent.id, 'pushes', public.svc_pushes(array(
    -- Found by the path: everybody's row has the same key, and by that index all would be read for each batch.
    select news.id from public.notifications news join public.profiles person on person.id = news.user_id
    where news.user_id = any (batch) and news.read_at is null and news.path = '/announcement/' || sent.id
      and (sent.kind <> 'news' or person.news_push)
  )));
end $$;

create function public.svc_announced(p_id uuid, p_phones integer) returns void
language sql security definer set search_path = '' as $$
  update public.announcements set phones = phones + p_phones where id = p_id
$$;
grant execute on function public.svc_announce, public.svc_announce_on, public.svc_announced to service_role;
