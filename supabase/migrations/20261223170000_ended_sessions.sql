-- The token of a session that was ended from another phone is good for up to an hour more: the app asks, and signs out.
create function private.session_ended() returns boolean
language sql stable security definer set search_path = '' as $$
  select (auth.jwt() ->> 'session_id')::uuid not in (select id from auth.sessions where user_id = auth.uid())
$$;
create function public.session_ended() returns boolean
language sql stable set search_path = '' begin atomic select private.session_ended(); end;

grant execute on function private.session_ended, public.session_ended to authenticated;
