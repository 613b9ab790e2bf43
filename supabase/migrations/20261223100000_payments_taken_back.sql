-- A settle-up may be taken back while somebody still has its payments in front of them.

create or replace function private.hold_transfer(p_transfer uuid) returns public.settlement_transfers
language plpgsql security definer set search_path = '' as $$
declare
  transfer public.settlement_transfers;
begin
  select * into transfer from public.settlement_transfers where id = p_transfer for update;
  if transfer.id is null then
    perform private.refuse_transfer('WV008');
  end if;
  perform private.need_member(transfer.house_id);
  return transfer;
end $$;

create trigger no_row_changed after update on public.settlement_transfers referencing new table as changed
  for each statement when (current_user = 'authenticated')
  execute function private.no_row('WV008', 'It isn''t waiting on a payment.');
