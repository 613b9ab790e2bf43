-- A form may still name a spot that was claimed while it stood open: then its person is meant.

create function private.name_who_claimed() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  new.user_id := (private.present_people(array[new.user_id]))[1];
  return new;
end $$;
create trigger claimed before insert or update of user_id on public.absences
  for each row when (current_user = 'authenticated') execute function private.name_who_claimed();

-- Where the person has a part already, it grows: one row less would count as a repeat after a lost answer.
create function private.add_part_of_who_claimed() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  new.user_id := (private.present_people(array[new.user_id]))[1];
  update public.asset_contributions set amount = amount + new.amount
  where asset_id = new.asset_id and user_id = new.user_id
    and (select sum(amount) from public.asset_contributions where asset_id = new.asset_id)
      < (select price from public.shared_assets where id = new.asset_id);
  if found then
    return null;
  end if;
  return new;
end $$;
create trigger claimed before insert on public.asset_contributions
  for each row when (current_user = 'authenticated') execute function private.add_part_of_who_claimed();

create function private.give_turns_to_who_claimed() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  spot record;
begin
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
create trigger claimed before insert on public.rosters
  for each row when (current_user = 'authenticated') execute function private.give_turns_to_who_claimed();

create or replace function private.membership_ended() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  person public.profiles;
begin
  perform private.keep_admin(new.house_id);
  -- Whoever comes back one day has not been away all the time, nor on a day when they meant to go.
  delete from public.absences
  where house_id = new.house_id and user_id = new.user_id and away_end is null and away_start > private.local_day();
  update public.absences set away_end = private.local_day()
  where house_id = new.house_id and user_id = new.user_id and away_end is null;
  select * into person from public.profiles where id = new.user_id;
  if person.is_placeholder then
    delete from private.claim_codes where profile_id = new.user_id and claimed_at is null;
    return null;
  elsif new.left_by <> new.user_id then
    -- Nothing that the person knows or has sent out leads back in.
    update public.houses set invite_code_expires_at = now() where id = new.house_id and invite_code_expires_at > now();
    delete from private.claim_codes where house_id = new.house_id and created_by = new.user_id and claimed_at is null;
    update public.house_invites set revoked_at = now()
    where house_id = new.house_id and accepted_at is null and declined_at is null and revoked_at is null
      and (new.user_id in (invited_by, user_id) or email = private.email_of(new.user_id));
    perform private.emit('member.removed', new.id, new.house_id, new.left_by, jsonb_build_object('name', person.name));
  elsif new.is_house then
    perform private.emit('member.left', new.id, new.house_id, new.user_id, jsonb_build_object('name', person.name));
  end if;

  if new.is_house then
    perform private.note_house_optional(new.user_id);
  end if;
  if not exists (select from private.real_members(new.house_id)) then
    -- Nobody is there any more to let somebody in.
    update public.houses set invite_code_expires_at = now() where id = new.house_id and invite_code_expires_at > now();
    update public.house_invites set revoked_at = now()
    where house_id = new.house_id and accepted_at is null and declined_at is null and revoked_at is null;
  end if;
  return null;
end $$;

-- Changes the absence as the user has seen it: what a housemate has made of it since is not taken back.
drop function public.change_absence(uuid, date, uuid, date, date);
drop function private.change_absence(uuid, date, uuid, date, date);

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
grant execute on function private.change_absence, public.change_absence to authenticated;
