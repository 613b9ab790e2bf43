-- A phone gets pushes for as long as the session lasts that it has signed in with: whatever ends the session, also from
-- another phone, ends them in the same step.
alter table public.push_tokens add column session_id uuid references auth.sessions on delete cascade;
create index on public.push_tokens (session_id);
drop policy "own removal" on public.push_tokens;
revoke delete on public.push_tokens from authenticated;

create or replace function private.register_push_token(p_token text, p_platform text, p_timezone text) returns void
language plpgsql security definer set search_path = '' as $$
declare
  me constant uuid := private.me();
  zone text;
begin
  -- Places alone: with an offset of one's own choice it could be a new day at any moment.
  if p_timezone ~ '^[A-Za-z_/-]+$' then
    begin
      perform now() at time zone p_timezone;
      zone := p_timezone;
    exception when invalid_parameter_value then
      null;
    end;
  end if;
  -- A token outlives its session for up to an hour; the reference refuses such a phone.
  insert into public.push_tokens (token, user_id, platform, timezone, session_id)
  values (p_token, me, p_platform, zone, (auth.jwt() ->> 'session_id')::uuid)
  on conflict (token) do update set
    user_id = excluded.user_id, platform = excluded.platform, timezone = excluded.timezone,
    session_id = excluded.session_id;
  delete from public.push_tokens where token in (
    select token from public.push_tokens where user_id = me and token <> p_token order by updated_at desc offset 9
  );
end $$;
