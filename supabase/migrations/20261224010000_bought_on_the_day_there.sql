-- Something bought on a month's last evening is of that month also west of Sydney: as of the next one it would be worth
-- more than it cost.
grant execute on function private.local_day to authenticated;
alter table public.shared_assets alter column purchased_on set default private.local_day();
