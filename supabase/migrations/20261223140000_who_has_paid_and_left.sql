-- Since payments go on counting, a settle-up can be made anew when somebody in it has paid and left.

create or replace function private.need_nobody_left(p_settlement public.settlements) returns void
language plpgsql stable security definer set search_path = '' as $$
declare
  -- On a trip IOUs stay as they are.
  taken_back constant text[] := case (select type from public.houses where id = p_settlement.house_id)
    when 'trip' then '{pending}' else '{pending,iou}' end;
begin
  if exists (
    select from public.settlement_transfers
    where settlement_id = p_settlement.id and status = any (taken_back) and (
      private.role_in(house_id, from_user) is null or private.role_in(house_id, to_user) is null
    )
  ) then
    raise exception using errcode = 'WS007', message = 'Somebody in it has left, so it stays as it is.';
  end if;
end $$;
