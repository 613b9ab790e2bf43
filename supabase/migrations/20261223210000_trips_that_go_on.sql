-- What somebody still has to pay, or to get, of a trip's settle-up belongs to where they stand on it: a trip may go on
-- before everybody has paid.

create or replace function private.my_trip_money() returns table (group_id uuid, balance_cents bigint, spent_cents bigint)
language plpgsql stable security definer set search_path = '' as $$
declare
  me constant uuid := private.me();
begin
  return query
    select trip.id,
      (money.balance_cents + money.to_get_cents - money.to_pay_cents)::bigint,
      coalesce((
        select sum(round(amount * 100)) from public.expenses where house_id = trip.id and deleted_at is null
      ), 0)::bigint
    from private.my_groups('trip') trip cross join lateral private.standing(trip.id, me) money;
end $$;
