-- Conversations with the support team. Staff read them through the edge function "support-admin".
create table public.support_threads (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null,
  kind text not null check (char_length(kind) between 1 and 40),
  created_at timestamptz not null default now(),
  last_message_at timestamptz not null default now(),
  last_team_at timestamptz,
  seen_at timestamptz,
  done_at timestamptz,
  old_feedback boolean not null default false,
  mailed_at timestamptz, -- to the staff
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
-- Not who of the staff has answered.
grant select (id, thread_id, author, body, attachment_paths, created_at) on public.support_messages to authenticated;
create policy "own threads" on public.support_messages for select to authenticated
  using (thread_id = any ((select private.my_thread_ids())::uuid[]));

create function private.trash_attachments() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform private.trash('feedback', path, 'support_messages') from unnest(old.attachment_paths) path;
  return null;
end $$;
create trigger files_gone after delete on public.support_messages
  for each row execute function private.trash_attachments();

-- How a receipt was read and what was saved, sent with the user's consent.
create table public.scan_reports (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null,
  house_id uuid,
  expense_id uuid,
  source text not null check (source in ('textract', 'claude', 'device')),
  reason text not null check (reason in ('mismatch', 'rescued', 'corrected')),
  photo_path text check (char_length(photo_path) <= 200),
  lines jsonb not null check (jsonb_typeof(lines) = 'array'),
  scanned jsonb not null check (jsonb_typeof(scanned) = 'object'),
  corrected jsonb not null check (jsonb_typeof(corrected) = 'object'),
  app_version text check (char_length(app_version) <= 60),
  platform text check (char_length(platform) <= 60),
  created_at timestamptz not null default now(),
  sent_at timestamptz,
  check (octet_length(lines::text) + octet_length(scanned::text) + octet_length(corrected::text) <= 200000)
);
create index on public.scan_reports (user_id);
create index on public.scan_reports (created_at) where sent_at is null;

alter table public.scan_reports enable row level security;
grant select on public.scan_reports to authenticated;
grant insert (
  user_id, house_id, expense_id, source, reason, photo_path, lines, scanned, corrected, app_version, platform
) on public.scan_reports to authenticated;
create policy "own" on public.scan_reports for select to authenticated using (user_id = (select auth.uid()));
create policy "own reports" on public.scan_reports for insert to authenticated
  with check (
    user_id = (select private.me())
    and (photo_path is null or photo_path ~ ('^' || (select auth.uid()) || '/[0-9a-f-]{36}\.jpg$'))
  );
create trigger limit_rows after insert on public.scan_reports
  for each row when (current_user = 'authenticated') execute function private.limit_rows(20);
create trigger file_gone after delete on public.scan_reports
  for each row execute function private.file_gone('scan-reports', 'photo_path');

-- What the makers' staff are to be mailed about next: what the caller has just sent, or without a kind what has waited
-- since such a call failed or never came. It counts as mailed until `svc_return_staff_mail` takes that back. Whoever
-- writes in several short messages causes one mail.
create function public.svc_take_staff_mail(p_kind text default null, p_id uuid default null, p_caller uuid default null)
returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  late constant timestamptz := now() - interval '2 minutes';
  mail jsonb;
begin
  if p_kind is null or p_kind = 'person' then
    update private.user_reports set sent_at = now() where id = (
      select id from private.user_reports
      where sent_at is null and case when p_kind is null then created_at < late else id = p_id and reporter = p_caller end
      order by created_at limit 1 for update skip locked
    ) returning jsonb_build_object(
      'kind', 'person', 'id', id, 'reason', reason, 'details', details,
      'reporter', (select jsonb_build_object('id', p.id, 'name', name, 'username', username) from public.profiles p
        where p.id = reporter),
      'reported', (select jsonb_build_object('id', p.id, 'name', name, 'username', username) from public.profiles p
        where p.id = reported)
    ) into mail;
  end if;
  if mail is null and (p_kind is null or p_kind = 'scan') then
    update public.scan_reports report set sent_at = now() where id = (
      select id from public.scan_reports
      where sent_at is null and case when p_kind is null then created_at < late else id = p_id and user_id = p_caller end
      order by created_at limit 1 for update skip locked
    ) returning to_jsonb(report) || jsonb_build_object(
      'kind', 'scan', 'scanned', scanned::text, 'corrected', corrected::text, 'lines', lines::text
    ) into mail;
  end if;
  if mail is null and (p_kind is null or p_kind = 'chat') then
    update public.support_threads set mailed_at = now() where id = (
      select id from public.support_threads
      where waiting and last_message_at > coalesce(mailed_at, '-infinity')
        and coalesce(mailed_at, '-infinity') < now() - interval '10 minutes'
        and case when p_kind is null then last_message_at < late
          else user_id = p_caller and id = (select thread_id from public.support_messages where id = p_id) end
      order by last_message_at limit 1 for update skip locked
    ) returning jsonb_build_object(
      'kind', 'chat', 'id', id, 'topic', kind, 'body', (
        select body from public.support_messages where thread_id = support_threads.id order by created_at desc limit 1
      )
    ) into mail;
  end if;
  return mail;
end $$;

create function public.svc_return_staff_mail(p_kind text, p_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
begin
  case p_kind
    when 'person' then update private.user_reports set sent_at = null where id = p_id;
    when 'scan' then update public.scan_reports set sent_at = null where id = p_id;
    when 'chat' then update public.support_threads set mailed_at = null where id = p_id;
  end case;
end $$;
grant execute on function public.svc_take_staff_mail, public.svc_return_staff_mail to service_role;

-- Support chats

create function private.send_support_message(
  p_message_id uuid, p_thread uuid, p_kind text, p_body text, p_attachments text[], p_app_version text, p_platform text
) returns table (thread_id uuid, message_id uuid)
language plpgsql security definer set search_path = '' as $$
declare
  me constant uuid := private.me();
  body constant text := coalesce(private.trimmed(p_body), '');
  photos constant text[] := coalesce(p_attachments, '{}');
  thread uuid;
begin
  select t.id into thread from public.support_messages m join public.support_threads t on t.id = m.thread_id
  where m.id = p_message_id and t.user_id = me;
  if thread is not null then -- sent before, and the answer was lost
    return query select thread, p_message_id;
    return;
  end if;

  select id into thread from public.support_threads where id = p_thread and user_id = me for update;
  if thread is null and p_thread is not null then
    raise exception using errcode = 'WQ001', message = 'This chat isn’t available any more.';
  elsif cardinality(photos) > 3 then
    raise exception using errcode = 'WQ004', message = 'Up to 3 photos a message.';
  elsif exists (
    select from unnest(photos) path where path is null or private.folder_id(path, 1) is distinct from me
      or not exists (select from storage.objects where bucket_id = 'feedback' and name = path)
  ) then
    raise exception using errcode = 'WQ003', message = 'One of the photos didn’t upload. Remove it and try again.';
  elsif char_length(body) > 4000 or (body = '' and photos = '{}') then
    raise exception using errcode = 'WQ005', message = 'Messages can be up to 4000 characters.';
  end if;
  perform private.limit_calls(
    'send_support_message', 50, 86400, 'That’s a lot of messages today. Try again tomorrow.'
  );

  if thread is null then
    insert into public.support_threads (user_id, kind) values (me, p_kind) returning id into thread;
  else
    update public.support_threads set last_message_at = now(), waiting = true, done_at = null where id = thread;
  end if;
  insert into public.support_messages (id, thread_id, author, body, attachment_paths, app_version, platform)
  values (p_message_id, thread, 'user', body, photos, left(p_app_version, 60), left(p_platform, 60));
  return query select thread, p_message_id;
end $$;
create function public.send_support_message(
  p_message_id uuid, p_thread uuid, p_kind text, p_body text, p_attachments text[],
  p_app_version text default null, p_platform text default null
) returns table (thread_id uuid, message_id uuid)
language sql set search_path = '' begin atomic
  select * from private.send_support_message(
    p_message_id, p_thread, p_kind, p_body, p_attachments, p_app_version, p_platform
  );
end;

create function private.mark_support_thread_seen(p_thread uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  me constant uuid := private.me();
begin
  update public.support_threads set seen_at = now() where id = p_thread and user_id = me;
  if not found then
    raise exception using errcode = 'WQ001', message = 'This chat isn’t available any more.';
  end if;
  update public.notifications set read_at = now()
  where user_id = me and read_at is null and kind = 'support' and path = '/chat/' || p_thread;
end $$;
create function public.mark_support_thread_seen(p_thread uuid) returns void
language sql set search_path = '' begin atomic select private.mark_support_thread_seen(p_thread); end;

grant execute on function
  private.send_support_message, public.send_support_message, private.mark_support_thread_seen,
  public.mark_support_thread_seen
to authenticated;

-- For the maker's staff. Codes PT403, PT404 and PT409 name the HTTP status of the refusal.

create function private.need_staff(p_caller uuid) returns void
language plpgsql stable security definer set search_path = '' as $$
begin
  if not exists (select from public.app_admins where user_id = p_caller) then
    raise exception using errcode = 'PT403', message = 'Only Orvik Studio can do that.';
  end if;
end $$;

create function private.hq_thread(p_thread public.support_threads) returns jsonb
language sql stable security definer set search_path = '' as $$
  select jsonb_build_object(
    'id', p_thread.id, 'kind', p_thread.kind, 'waiting', p_thread.waiting, 'done_at', p_thread.done_at,
    'old_feedback', p_thread.old_feedback, 'last_message_at', p_thread.last_message_at,
    'deleted', coalesce((select deleted_at is not null from public.profiles where id = p_thread.user_id), false),
    'person', (
      select jsonb_build_object('id', id, 'name', name, 'username', username, 'avatar_url', avatar_url)
      from public.profiles where id = p_thread.user_id
    ),
    'last', (
      select jsonb_build_object('body', body, 'photos', attachment_paths <> '{}', 'author', author)
      from public.support_messages where thread_id = p_thread.id order by created_at desc limit 1
    )
  )
$$;

-- Whether the person has written since the message that the staff saw last.
create function private.wrote_since(p_thread uuid, p_seen uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (
    select from public.support_messages seen join public.support_messages newer on newer.thread_id = seen.thread_id
    where seen.id = p_seen and seen.thread_id = p_thread and newer.author = 'user' and newer.created_at > seen.created_at
  )
$$;

create function private.answer_support(
  p_caller uuid, p_thread public.support_threads, p_id uuid, p_body text, p_seen uuid
) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  thread public.support_threads := p_thread;
  body constant text := private.trimmed(p_body);
  written uuid[];
  pushes jsonb := '[]';
begin
  if not exists (select from public.support_messages where id = p_id and thread_id = thread.id) then
    if not exists (select from public.profiles where id = thread.user_id and deleted_at is null) then
      raise exception using errcode = 'PT409', message = 'This person deleted their account.';
    end if;
    insert into public.support_messages (id, thread_id, author, body, sent_by)
    values (p_id, thread.id, 'team', body, p_caller);
    update public.support_threads set last_message_at = now(), last_team_at = now(),
      waiting = waiting and private.wrote_since(thread.id, p_seen)
    where id = thread.id returning * into thread;
    written := private.file_news('support:' || thread.id, now(), null, null, jsonb_build_array(
      jsonb_build_object(
        'kind', 'support', 'title', 'Hovi replied', 'path', '/chat/' || thread.id,
        'body', case when char_length(body) > 500 then left(body, 499) || '…' else body end,
        'recipients', jsonb_build_array(thread.user_id)
      )
    ));
    pushes := public.svc_pushes(written); -- a statement of its own, or it would not see the new rows
  end if;
  return jsonb_build_object('thread', private.hq_thread(thread), 'message_id', p_id, 'pushes', pushes);
end $$;

-- The answers of the edge function "support-admin", but for two things that are its own: "thread" has the paths of
-- photos to sign as `photos`, and "reply" has as `pushes` what is to be delivered.
create function public.svc_support(p_caller uuid, p_action text, p_args jsonb) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  page constant integer := 30;
  waiting constant bigint := (select count(*) from public.support_threads t where t.waiting);
  skipped constant bigint := greatest(coalesce((p_args ->> 'offset')::bigint, 0), 0);
  thread public.support_threads;
  threads jsonb;
begin
  perform private.need_staff(p_caller);
  case p_action
  when 'count' then
    return jsonb_build_object('waiting', waiting);

  when 'list' then
    select coalesce(jsonb_agg(private.hq_thread(t) order by t.waiting desc, t.last_message_at desc, t.id), '[]')
    into threads
    from (
      select * from public.support_threads t where t.waiting or p_args ->> 'filter' is distinct from 'waiting'
      order by t.waiting desc, t.last_message_at desc, t.id offset skipped limit page + 1
    ) t;
    return jsonb_build_object(
      'threads', case when jsonb_array_length(threads) > page then threads - page else threads end,
      'more', jsonb_array_length(threads) > page, 'waiting', waiting
    );

  when 'announcements' then
    return (
      select jsonb_build_object(
        'announcements', coalesce(jsonb_agg(to_jsonb(sent) order by sent.created_at desc), '[]')
      )
      from (
        select id, kind, title, body, created_at, people as reached, coalesce(reactions, '{}') as reactions,
          coalesce(total, 0) as total
        from public.announcements
          cross join lateral (
            select jsonb_object_agg(emoji, n) as reactions, sum(n) as total
            from (
              select emoji, count(*) as n from public.announcement_reactions
              where announcement_id = announcements.id group by emoji
            ) tally
          ) reacted
        order by created_at desc limit 100
      ) sent
    );
  else
    null;
  end case;

  select * into thread from public.support_threads where id = (p_args ->> 'thread_id')::uuid for update;
  if thread.id is null then
    raise exception using errcode = 'PT404', message = 'That chat is not there any more.';
  end if;
  case p_action
  when 'thread' then
    return (
      select jsonb_build_object(
        'thread', private.hq_thread(thread),
        'messages', coalesce(jsonb_agg(to_jsonb(message) - 'sent_by' order by message.created_at), '[]'),
        'photos', (
          select coalesce(jsonb_agg(path), '[]')
          from public.support_messages sent cross join lateral unnest(sent.attachment_paths) path
          where sent.thread_id = thread.id
        )
      )
      from public.support_messages message where thread_id = thread.id
    );
  when 'reply' then
    return private.answer_support(
      p_caller, thread, (p_args ->> 'request_id')::uuid, p_args ->> 'body', (p_args ->> 'seen')::uuid
    );
  when 'done' then
    if not private.wrote_since(thread.id, (p_args ->> 'seen')::uuid) then
      update public.support_threads set done_at = now(), waiting = false where id = thread.id returning * into thread;
    end if;
    return jsonb_build_object('thread', private.hq_thread(thread));
  end case;
end $$;

grant execute on function public.svc_support to service_role;
