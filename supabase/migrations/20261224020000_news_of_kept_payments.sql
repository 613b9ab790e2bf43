-- News of a payment whose settle-up was reopened meanwhile leads to the open period.

create or replace function private.settle_news(p_event private.events) returns jsonb
language plpgsql stable security definer set search_path = '' as $$
declare
  home public.houses;
  transfer public.settlement_transfers;
  settlement public.settlements;
  remaining numeric;
begin
  select * into home from public.houses where id = p_event.house_id;
  if p_event.event = 'settlement.closed' then
    return (
      select jsonb_build_object('key', 'settlement:' || id, 'input', jsonb_build_object(
        'trip', case when home.type = 'trip' then jsonb_build_object('id', home.id, 'name', home.name) end,
        'houseMemberIds', private.people_in(home.id)
      ))
      from public.settlements where id = p_event.subject and status = 'closed'
        and not exists (select from public.settlement_transfers where house_id = home.id and status = 'pending')
    );
  elsif p_event.event = 'settlement.reopened' then
    return (
      select jsonb_build_object('key', 'reopen:' || id, 'input', jsonb_build_object(
        'adminName', private.name_of(reopened_by), 'paidCleared', paid_cleared,
        'houseMemberIds', private.people_in(home.id)
      ))
      from public.settlement_reopens where id = p_event.subject
    );
  end if;

  select * into transfer from public.settlement_transfers where id = p_event.subject;
  select * into settlement from public.settlements where id = transfer.settlement_id;
  -- Whatever was marked, flagged or asked for may have been taken back since.
  if transfer.id is null or transfer.status <> all (case p_event.event
    when 'transfer.paid' then '{paid,received}'::text[]
    when 'transfer.iou' then '{iou}'
    else '{pending}'
  end) then
    return null;
  end if;
  remaining := transfer.amount - coalesce(transfer.paid_amount_cents, 0) / 100.0;
  return jsonb_build_object('key', 'transfer:' || transfer.id, 'input', jsonb_build_object(
    'fromId', transfer.from_user, 'fromName', private.name_of(transfer.from_user),
    'toId', transfer.to_user, 'toName', private.name_of(transfer.to_user),
    'currency', home.currency, 'settlementPath', private.page_of(
      home, coalesce('/settle?settlement=' || settlement.id, '/settle')
    ),
    'leftIds', array(
      select person from unnest(array[transfer.from_user, transfer.to_user]) person
      where private.role_in(home.id, person) is null
    )
  ) || case p_event.event
    when 'transfer.iou' then jsonb_build_object(
      'iou', (p_event.data ->> 'iou')::numeric / 100, 'now', (p_event.data ->> 'now')::numeric / 100
    )
    when 'transfer.reminder' then jsonb_build_object(
      'left', remaining, 'tripName', case when home.type = 'trip' then home.name end,
      'period', private.period_label(settlement.start_date, settlement.end_date)
    )
    when 'transfer.paid' then jsonb_build_object('amount', remaining)
    when 'transfer.flagged' then jsonb_build_object('amount', remaining)
    else jsonb_build_object('left', remaining)
  end);
end $$;
