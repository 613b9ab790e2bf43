-- The answer to a new trip may get lost for longer than two minutes: whoever has no network tries again when it is back.

create or replace function private.create_trip(
  p_name text, p_currency text, p_start_date date, p_end_date date, p_destination text, p_cover text
) returns public.houses
language plpgsql security definer set search_path = '' as $$
declare
  me constant uuid := private.me();
  trip_name constant text := private.one_line(p_name);
  facts constant jsonb := jsonb_build_object(
    'start_date', p_start_date, 'end_date', p_end_date, 'destination', p_destination, 'cover', p_cover
  );
  made public.houses;
begin
  if coalesce(trip_name, '') = '' then
    raise exception using errcode = 'WT003', message = 'Give the trip a name.';
  end if;
  perform private.check_trip_days(p_start_date, p_end_date);
  perform from public.profiles where id = me for no key update;
  select * into made from public.houses
  where id = any (private.my_group_ids()) and type = 'trip' and created_by = me
    and created_at > now() - interval '1 hour'
    and name = trip_name and currency = p_currency and settings = facts;
  if made.id is not null then
    return made;
  end if;

  perform private.limit_calls('create_trip', 20, 86400, 'Too many trips today.');
  insert into public.houses (type, name, currency, created_by, settings, invite_code, invite_code_expires_at)
  values ('trip', trip_name, p_currency, me, facts, private.new_code('join'), now() + interval '24 hours')
  returning * into made;
  perform private.enter_group(made.id, me);
  return made;
end $$;
