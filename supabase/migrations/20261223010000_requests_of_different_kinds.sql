-- Requests side by side, also when one of them changes how the expense is split: whoever asks to be taken off is off it,
-- and whoever brought a guest counts twice. Takes the place of functions that stand with the expenses.

drop function private.receipt_of(jsonb, jsonb);
drop function private.split_of(jsonb);

-- Each line of a receipt with who pays for it, or for how many of its units; and the people who share the rest. The
-- latter aren't stored: they are whoever pays more than their own lines explain, or everybody when these explain it all.
-- A shared line counts as owned by `p_sharers`, so that two people who each say that it wasn't theirs are both off it.
create function private.receipt_of(p_shares jsonb, p_items jsonb, p_sharers jsonb) returns jsonb
language plpgsql immutable set search_path = '' as $$
declare
  lines jsonb;
  rest jsonb;
begin
  select jsonb_object_agg(item.key, line - '{owners,units}'::text[] || jsonb_build_object(
    'shared', line -> 'owners' = '[]', case when by_units then 'units' else 'owners' end, (
      select coalesce(jsonb_object_agg(
        owner, case when by_units then line -> 'units' -> (place - 1)::integer else '1' end
      ), '{}')
      from jsonb_array_elements_text(line -> 'owners') with ordinality as one (owner, place)
    )
  )) into lines
  from jsonb_each(p_items) as item (key, line),
    lateral (select jsonb_typeof(line -> 'units') = 'array' as by_units) as way;
  select coalesce(jsonb_object_agg(key, 1), '{}') into rest
  from jsonb_each_text(p_shares)
  where private.total_of(p_shares) <= (select round(sum(cents), 6) from private.own_parts(lines)) or value::bigint > (
    select coalesce(sum(ceil(round(cents, 6))), 0) from private.own_parts(lines) where person = key
  );
  return jsonb_build_object('people', rest, 'lines', (
    select jsonb_object_agg(key, line || case when line @> '{"shared": true}'
      then jsonb_build_object('owners', coalesce(p_sharers, rest)) else '{}' end)
    from jsonb_each(lines) as one (key, line)
  ));
end $$;

-- What an expense's shares follow from: the way of splitting, and what that way goes by. Equal shares are shares by a
-- weight of one. `p_sharers` as in `receipt_of`.
create function private.split_of(p_money jsonb, p_sharers jsonb default null) returns jsonb
language sql immutable set search_path = '' as $$
  select case
    when mode in ('equal', 'selected') then jsonb_build_object('way', 'weights', 'people', once)
    when mode = 'shares' and weights @? '$.*' then jsonb_build_object('way', 'weights', 'people', (
      select jsonb_object_agg(key, value) from jsonb_each(weights) where value <> '0'
    ))
    when mode = 'prorated' then jsonb_build_object('way', 'days', 'people', once)
    when mode = 'custom' and items @? '$.*' then '{"way": "receipt"}' || private.receipt_of(shares, items, p_sharers)
    else jsonb_build_object('way', 'amounts', 'amounts', shares)
  end
  from (
    select p_money ->> 'split_mode' as mode, p_money -> 'splits' as shares, p_money -> 'split_weights' as weights,
      p_money -> 'items' as items, (
        select jsonb_object_agg(key, 1)
        from jsonb_each(coalesce(p_money -> 'split_days' -> 'home', p_money -> 'splits'))
      ) as once
  ) as money
$$;

create function private.cost_of(p_lines jsonb) returns bigint
language sql immutable set search_path = '' as $$
  select coalesce(sum((value ->> 'price')::bigint), 0)::bigint from jsonb_each(p_lines)
$$;

-- The total that a request asks for. On a receipt it goes along with the lines that others have changed since: two
-- people who each add a line, and its price to the total, make it higher by both. `p_lines` are those that come out.
create function private.total_asked_for(p_now jsonb, p_seen jsonb, p_asked jsonb, p_lines jsonb) returns bigint
language sql immutable set search_path = '' as $$
  select case
    when total_asked = total_seen then total_now
    when p_seen -> 'items' = '{}' or lines_seen = all (array[lines_now, lines_asked]) then total_asked
    else private.cost_of(p_lines) + total_now - lines_now + (total_asked - lines_asked) - (total_seen - lines_seen)
  end
  from (
    select (p_now ->> 'amount_cents')::bigint as total_now, private.cost_of(p_now -> 'items') as lines_now,
      (p_seen ->> 'amount_cents')::bigint as total_seen, private.cost_of(p_seen -> 'items') as lines_seen,
      (p_asked ->> 'amount_cents')::bigint as total_asked, private.cost_of(p_asked -> 'items') as lines_asked
  ) as money
$$;

-- What a receipt costs each of its people, as weights. Null when its lines don't fit the total.
create or replace function private.receipt_weights(p_cents bigint, p_receipt jsonb) returns jsonb
language sql immutable set search_path = '' as $$
  with own as (
    select person, cents from private.own_parts(p_receipt -> 'lines')
  ), rest as (
    select p_cents - coalesce(round(sum(cents), 6), 0) as cents from own
  ), cost as (
    select person, round(sum(cents) * 1000000) as weight from (
      select person, cents from own
      union all
      select person, cents / count(*) over () from rest, jsonb_object_keys(p_receipt -> 'people') person
    ) as part
    group by person
  )
  select jsonb_object_agg(person, weight) from cost
  having min(weight) >= 0 and (select cents >= 0 and (cents = 0 or p_receipt -> 'people' <> '{}') from rest)
    and private.cost_of(p_receipt -> 'lines') <= p_cents
    and not exists (
      select from jsonb_each(p_receipt -> 'lines') as one (key, line)
      where '{}' in (line -> 'owners', line -> 'units')
        or (select sum(value::numeric) from jsonb_each_text(line -> 'units')) > (line ->> 'quantity')::numeric
    )
$$;

-- The change that a request asks for, made to the expense as it is now.
create or replace function private.brought_up_to_date(p_edit public.expense_edits, p_expense public.expenses)
returns jsonb
language plpgsql stable security definer set search_path = '' as $$
declare
  money constant jsonb := private.money_state(p_expense.id);
  seen constant jsonb := private.split_of(p_edit.seen);
  now constant jsonb := private.split_of(money, seen -> 'people');
  made constant jsonb := private.merged(now, seen, private.split_of(p_edit.asked, seen -> 'people'));
  way constant text := made ->> 'way';
  total constant bigint := private.total_asked_for(money, p_edit.seen, p_edit.asked, made -> 'lines');
  kept constant jsonb := private.of_left(p_expense.house_id, money -> 'splits');
  rest constant bigint := total - private.total_of(kept);
  patch jsonb := coalesce(nullif(p_edit.proposal -> 'patch', 'null'), '{}');
  mode text := coalesce(patch ->> 'split_mode', p_expense.split_mode);
  shares jsonb;
begin
  if jsonb_typeof(p_edit.proposal -> 'splits') is distinct from 'array' then
    return p_edit.proposal;
  end if;
  shares := case way when 'amounts' then made -> 'amounts' else
    kept || private.share_by_days(rest, case way
      when 'weights' then made -> 'people'
      when 'days' then coalesce(money -> 'split_days' -> 'home', made -> 'people')
      when 'receipt' then private.receipt_weights(total, made)
    end - array(select jsonb_object_keys(kept)), money -> 'splits')
  end;
  if shares is null or private.total_of(shares) <> total or rest < 0
    or way = 'days' and now @> '{"way": "days"}' and made <> now -- nobody comes onto such a bill, or off it
  then
    perform private.refuse_expense('WE020');
  end if;
  if way = 'weights' and (mode not in ('equal', 'selected') or made @? '$.people.* ? (@ != 1)') then
    patch := patch || jsonb_build_object('split_weights', made -> 'people');
    mode := 'shares';
  end if;
  return p_edit.proposal || jsonb_build_object(
    'patch', patch || jsonb_build_object('amount', total::numeric / 100, 'split_mode', case way
      when 'days' then 'prorated' when 'receipt' then 'custom' else mode
    end),
    'splits', (
      select jsonb_agg(jsonb_build_object('user_id', key, 'amount', value::numeric / 100))
      from jsonb_each_text(shares) where value::bigint <> 0
    ),
    'items', case
      when way = 'receipt' then private.receipt_lines(p_expense.id, now -> 'lines', made -> 'lines')
      when now @> '{"way": "receipt"}' then '[]'
    end
  );
end $$;

-- `p_seen` are the changes that the approver has read. When they are not what would happen now, nothing happens yet:
-- the request is worded anew, and its answer says so.
create or replace function private.resolve_expense_edit(p_edit uuid, p_approve boolean, p_seen jsonb) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  me constant uuid := private.me();
  expense constant public.expenses :=
    private.hold_expense((select expense_id from public.expense_edits where id = p_edit), 'WE001');
  edit public.expense_edits;
  now public.expense_edits;
  money jsonb;
  wants_delete boolean;
  history uuid;
  reason text;
begin
  select * into edit from public.expense_edits where id = p_edit for update;
  if edit.id is null then
    perform private.refuse_expense('WE001');
  end if;
  wants_delete := edit.proposal @> '{"delete": true}';
  if edit.status = 'pending' then
    if expense.deleted_at is not null then
      perform private.refuse_expense('WE004');
    elsif me <> all (private.approvers(expense.id)) then
      perform private.refuse_expense('WE003');
    elsif expense.settlement_id is not null then
      perform private.refuse_expense('WE002');
    end if;
    if p_approve and wants_delete then
      history := private.delete_expense(expense.id, edit.edited_by, me, edit.id);
    elsif p_approve then
      begin
        money := private.money_state(expense.id);
        if edit.proposal ? 'base' and (
          edit.seen <> money or private.of_left(expense.house_id, edit.asked -> 'splits')
            <> private.of_left(expense.house_id, money -> 'splits')
        ) then
          edit.proposal := private.brought_up_to_date(edit, expense);
        end if;
        now := private.tried(edit);
        if now.changes not in ('[]', coalesce(p_seen, edit.changes)) then
          update public.expense_edits
          set proposal = now.proposal, changes = now.changes, seen = now.seen, asked = now.asked where id = p_edit;
          return jsonb_build_object('already', false, 'status', 'pending', 'action', 'change', 'cleanup', '{}'::text[]);
        end if;
        history := private.change_expense(expense.id, edit.proposal, edit.edited_by, me, edit.id);
      exception when others then
        reason := sqlstate;
        if reason !~ '^(WE|WP|22|23)' then
          raise;
        end if;
        raise exception using errcode = 'WE006', detail = reason,
          message = 'That request asks for something the group cannot allow. Ask for it again.';
      end;
    end if;
    update public.expense_edits set
      status = case when p_approve then 'approved' else 'denied' end,
      resolved_by = me, resolved_at = now(), history_id = history
    where id = p_edit;
    perform private.emit(
      'edit.resolved', p_edit, edit.house_id, me,
      jsonb_build_object('outcome', case when history is not null and wants_delete then 'deleted' else 'answered' end)
    );
  end if;
  return (
    select jsonb_build_object(
      'already', edit.status <> 'pending', 'status', status,
      'action', case when wants_delete then 'delete' else 'change' end,
      'cleanup', case when edit.status = 'pending' then private.drop_request_photo(p_edit) else '{}' end
    )
    from public.expense_edits where id = p_edit
  );
end $$;
