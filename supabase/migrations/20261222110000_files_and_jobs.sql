insert into storage.buckets (id, name, public, file_size_limit, allowed_mime_types) values
  ('receipts', 'receipts', false, 10485760, '{image/jpeg}'),
  ('personal', 'personal', false, 5242880, '{image/jpeg,image/png}'),
  ('avatars', 'avatars', true, 5242880, '{image/jpeg,image/png,image/webp,image/gif}'),
  ('member-photos', 'member-photos', false, 2097152, '{image/jpeg}'),
  ('checklist', 'checklist', false, 10485760, '{image/jpeg}'),
  ('feedback', 'feedback', false, 5242880, '{image/jpeg}'),
  ('scan-reports', 'scan-reports', false, 10485760, '{image/jpeg}');

-- The first folder of a path names the group or the person that the file belongs to.

-- A file stays while a row names it, so that a phone which lost an answer cannot remove a photo that was saved after
-- all. Of a group's photos others remove only what the backend has given up.
create function private.may_remove_file(p_bucket text, p_path text, p_owner text) returns boolean
language plpgsql stable security definer set search_path = '' as $$
begin
  return not private.file_named(p_bucket, p_path) and (
    p_bucket not in ('receipts', 'member-photos') or p_owner = auth.uid()::text
    or exists (select from private.file_trash where bucket = p_bucket and path = p_path)
  );
end $$;
grant execute on function private.may_remove_file to authenticated;

create policy "read files of one's groups, ledgers and own" on storage.objects for select to authenticated
  using (case
    when bucket_id in ('receipts', 'member-photos', 'checklist') then
      private.folder_id(name, 1) = any ((select private.my_group_ids())::uuid[])
    when bucket_id in ('personal', 'avatars', 'feedback') then
      private.folder_id(name, 1) = (select auth.uid())
      -- What the other side of a shared ledger attached: the row policies of these tables say whose it is.
      or (bucket_id = 'personal' and (
        exists (select from public.personal_entries where photo_path = objects.name)
        or exists (select from public.personal_splits where photo_path = objects.name)
      ))
    else false
  end);
-- Two hundred photos a day are more than any trip needs. They are counted as they are stored: the storage service first
-- tries out whether somebody may, and takes that back.
create function private.count_upload() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if new.owner_id is not null then
    perform private.tries('upload:' || new.owner_id, 0, 86400);
  end if;
  return null;
end $$;
create trigger count_upload after insert on storage.objects for each row execute function private.count_upload();

create function private.may_upload() returns boolean
language plpgsql stable security definer set search_path = '' as $$
begin
  return private.tried('upload:' || private.me(), 86400) < 200;
end $$;
grant execute on function private.may_upload to authenticated;

create policy "upload to one's groups and own" on storage.objects for insert to authenticated
  with check ((select private.may_upload()) and name !~ '\.\.|//' and case
    when bucket_id in ('receipts', 'member-photos', 'checklist') then
      private.folder_id(name, 1) = any ((select private.my_group_ids())::uuid[])
    when bucket_id = 'avatars' then name = (select auth.uid()) || '/avatar'
    when bucket_id in ('personal', 'feedback', 'scan-reports') then private.folder_id(name, 1) = (select auth.uid())
    else false
  end);
create policy "replace the own avatar" on storage.objects for update to authenticated
  using (bucket_id = 'avatars' and name = (select auth.uid()) || '/avatar')
  with check (bucket_id = 'avatars' and name = (select auth.uid()) || '/avatar');
create policy "remove what no row names" on storage.objects for delete to authenticated
  using (case
    when bucket_id in ('receipts', 'member-photos', 'checklist') then
      private.folder_id(name, 1) = any ((select private.my_group_ids())::uuid[])
    when bucket_id in ('personal', 'avatars', 'feedback') then private.folder_id(name, 1) = (select auth.uid())
    else false
  end and private.may_remove_file(bucket_id, name, owner_id));

-- What open trip pages and lists listen to.
alter publication supabase_realtime add table
  public.expenses, public.house_members, public.settlements, public.expense_comments, public.house_invites,
  public.member_photos, public.houses, public.shopping_items, public.checklist_items;

-- Files to remove through the storage's own interface: its table must not be written directly.
create function public.svc_trash_batch(p_limit integer) returns table (bucket text, path text)
language plpgsql security definer set search_path = '' as $$
begin
  delete from private.file_trash t
  where private.file_named(t.bucket, t.path) -- named again since, by an undo
    or not exists (select from storage.objects where bucket_id = t.bucket and name = t.path);
  return query
    update private.file_trash t set tries = t.tries + 1
    where (t.bucket, t.path) in (
      select waiting.bucket, waiting.path from private.file_trash waiting
      order by waiting.tries, waiting.created_at limit p_limit for update skip locked
    )
    returning t.bucket, t.path;
end $$;

create function public.svc_trash_done(p_bucket text, p_paths text[]) returns void
language sql security definer set search_path = '' as $$
  delete from private.file_trash where bucket = p_bucket and path = any (p_paths)
$$;

-- The daily clearing. Each step stands by itself: one that fails is told in the log and holds up no other.
create function public.svc_purge() returns void
language plpgsql security definer set search_path = '' as $$
declare
  step text;
begin
  foreach step in array array[
    $step$delete from public.expense_comments where deleted_at < now() - interval '30 days'$step$,
    $step$delete from public.expenses where deleted_at < now() - interval '30 days'$step$,
    $step$delete from public.houses g
      where not exists (select from private.real_members(g.id)) and g.created_at < now() - interval '180 days'
        and not exists (
          select from public.house_members where house_id = g.id and left_at >= now() - interval '180 days'
        )$step$,
    -- Of people without an account, whose group is gone, no name stays.
    $step$update public.profiles person set name = null
      where is_placeholder and name is not null
        and not exists (select from public.house_members where user_id = person.id)$step$,
    $step$delete from private.events where coalesce(done_at, due_at) < now() - interval '7 days'$step$,
    $step$delete from private.tries where slot < extract(epoch from now()) - 86400$step$,
    $step$delete from private.rings where rung_at < now() - interval '3 hours'$step$,
    $step$delete from private.claim_codes where least(claimed_at, expires_at) < now() - interval '90 days'$step$,
    $step$delete from public.personal_invites
      where least(accepted_at, declined_at, expires_at) < now() - interval '90 days'$step$,
    $step$delete from public.house_invites
      where least(accepted_at, declined_at, revoked_at, expires_at) < now() - interval '90 days'$step$,
    $step$delete from public.notifications old using public.profiles person cross join lateral (
        select created_at from public.notifications where user_id = person.id order by created_at desc offset 99 limit 1
      ) last_kept
      where old.user_id = person.id and old.created_at < last_kept.created_at
        and old.read_at < now() - interval '90 days'$step$,
    -- What was told just as its reader's account was deleted.
    $step$delete from public.notifications news using public.profiles person
      where news.user_id = person.id and person.deleted_at is not null$step$,
    $step$delete from public.push_tokens where updated_at < now() - interval '180 days'$step$,
    -- Uploads whose row never came.
    $step$select private.trash(bucket_id, name, 'unnamed') from storage.objects
      where created_at between now() - interval '30 days' and now() - interval '7 days'
        and not private.file_named(bucket_id, name)$step$
  ] loop
    begin
      execute step;
    exception when query_canceled or others then
      raise warning 'Not purged: % (%)', sqlerrm, step;
    end;
  end loop;
end $$;

-- The weekly reminder of payments that a settle-up still waits for: on Monday at nine, wherever the payer is. After a
-- quarter nobody expects them any more.
create function public.svc_remind(p_at timestamptz default now()) returns void
language sql security definer set search_path = '' as $$
  select private.emit('transfer.reminder', transfer.id, transfer.house_id, null)
  from public.settlement_transfers transfer join public.settlements settlement on settlement.id = settlement_id
  where transfer.status = 'pending'
    and settlement.created_at between now() - interval '3 months' and now() - interval '7 days'
    and to_char(private.local_time(transfer.from_user, p_at), 'ID HH24') = '1 09'
    and not exists (select from public.profiles where id = to_user and deleted_at is not null);
  -- Thousands of events wait at once now. Without new statistics the queries that deliver them would be slow.
  analyze private.events
$$;

grant execute on function public.svc_trash_batch, public.svc_trash_done, public.svc_purge, public.svc_remind
  to service_role;

-- What needs files or pushes is done by the edge function "jobs". What it answered stands in net._http_response for some
-- hours.
create function private.call_jobs(p_job text) returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform net.http_post(
    url => project.decrypted_secret || '/functions/v1/jobs', body => jsonb_build_object('job', p_job),
    headers => jsonb_build_object('content-type', 'application/json', 'apikey', secret.decrypted_secret),
    timeout_milliseconds => 60000 -- a job ends with the call that started it
  ) from vault.decrypted_secrets project join vault.decrypted_secrets secret on secret.name = 'secret_key'
  where project.name = 'project_url';
end $$;

-- The last step of every release, once the edge functions are there. On one machine the local server's own clock does
-- this.
create function public.svc_start_clock(p_project text, p_secret text) returns void
language plpgsql security definer set search_path = '' as $$
begin
  delete from vault.secrets where name in ('project_url', 'secret_key');
  perform vault.create_secret(p_project, 'project_url');
  perform vault.create_secret(p_secret, 'secret_key');
  perform cron.schedule('deliver', '* * * * *', $job$select private.call_jobs('deliver')$job$);
  perform cron.schedule('announce', '* * * * *', $job$
    select private.call_jobs('announce') where exists (select from public.announcements where done_at is null)
  $job$);
  perform cron.schedule('mail', '*/10 * * * *', $job$select private.call_jobs('mail')$job$);
  perform cron.schedule('trash', '*/10 * * * *', $job$select private.call_jobs('trash')$job$);
  perform cron.schedule('purge', '30 16 * * *', 'select public.svc_purge()');
  -- Somewhere it is Monday from Sunday on.
  perform cron.schedule('remind', '0 * * * 0,1', 'select public.svc_remind()');
  perform cron.schedule('forget', '0 16 * * *', $job$
    delete from cron.job_run_details where start_time < now() - interval '7 days'
  $job$);
end $$;
grant execute on function public.svc_start_clock to service_role;

do $$
begin
  if (select count(*) from pg_available_extensions where name in ('pg_cron', 'pg_net')) = 2 then
    create extension if not exists pg_cron with schema pg_catalog;
    create extension if not exists pg_net with schema extensions;
  end if;
end $$;
