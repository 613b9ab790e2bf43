-- Two people who each ask for lines of one receipt both get theirs.

-- A receipt line as sent, in the form in which `expense_state` has it.
create function private.line_state(p_line jsonb, p_payer uuid) returns jsonb
language sql stable security definer set search_path = '' as $$
  select jsonb_build_object(
    'name', p_line ->> 'name', 'price', round((p_line ->> 'price')::numeric * 100)::bigint,
    'quantity', (p_line ->> 'quantity')::numeric, 'unit_price', (p_line ->> 'unit_price')::numeric,
    'unit', p_line ->> 'unit', 'units', nullif(p_line -> 'owner_units', 'null'),
    'owners', case when (p_line ->> 'is_personal')::boolean
      then coalesce(private.line_owners(p_line), array[p_payer]) else '{}' end
  )
$$;

-- The lines that the author has changed, among all others as they are now. Each line has its own part in the shares, so
-- what the author's lines change there is added to the shares of now.
create function private.lines_up_to_date(p_proposal jsonb, p_expense public.expenses, p_now jsonb) returns jsonb
language plpgsql stable security definer set search_path = '' as $$
declare
  lines jsonb;
  shares jsonb;
begin
  select coalesce(jsonb_agg(line order by place), '[]') into lines from (
    select coalesce(asked.place, 1000 + stored.place) as place,
      case when stored.line is not null and (asked.line is null or asked.state = seen.state)
        then stored.line else asked.line end as line
    from (
      select id::text as key, to_jsonb(item) - '{expense_id,house_id,position}'::text[] as line, position as place
      from public.expense_items item where expense_id = p_expense.id
    ) as stored
    full join (
      select value ->> 'id' as key, value as line, ordinality as place,
        private.line_state(value, (p_proposal -> 'base' ->> 'paid_by')::uuid) as state
      from jsonb_array_elements(p_proposal -> 'items') with ordinality
    ) as asked using (key)
    left join (select key, value as state from jsonb_each(p_proposal -> 'lines')) as seen using (key)
    -- Neither what the author has removed, nor what others have removed and the author left alone.
    where seen.state is null or asked.line is not null and (stored.line is not null or asked.state <> seen.state)
  ) as merged;
  select jsonb_object_agg(person, cents) into shares from (
    select person, sum(cents) as cents from (
      select key as person, value::bigint as cents from jsonb_each_text(p_now -> 'splits')
      union all select key, value::bigint from jsonb_each_text(private.read_shares(p_proposal -> 'splits'))
      union all select key, -value::bigint from jsonb_each_text(p_proposal -> 'base' -> 'splits')
    ) as part group by person having sum(cents) <> 0
  ) as one;
  if private.total_of(shares) <> p_expense.amount * 100 then
    return p_proposal;
  end if;
  return p_proposal || jsonb_build_object('items', lines, 'lines', p_now -> 'items', 'splits', (
    select jsonb_agg(jsonb_build_object('user_id', key, 'amount', value::numeric / 100)) from jsonb_each_text(shares)
  ));
end $$;

create or replace function private.brought_up_to_date(p_proposal jsonb, p_expense public.expenses) returns jsonb
language plpgsql stable security definer set search_path = '' as $$
declare
  now constant jsonb := private.expense_state(p_expense.id);
  seen constant jsonb := p_proposal -> 'base';
  modes constant text[] := array[
    p_expense.split_mode, seen ->> 'split_mode', coalesce(p_proposal -> 'patch' ->> 'split_mode', p_expense.split_mode)
  ];
  kept constant jsonb := private.of_left(p_expense.house_id, now -> 'splits');
  gone constant text[] := array(select jsonb_object_keys(kept));
  rest constant bigint := round(coalesce((p_proposal -> 'patch' ->> 'amount')::numeric, p_expense.amount) * 100)
    - private.total_of(kept);
  before constant uuid[] := private.sharers(seen -> 'splits');
  wanted constant uuid[] := private.sharers(private.read_shares(p_proposal -> 'splits'));
  shares jsonb;
begin
  if modes <@ '{custom}' and p_proposal ? 'lines' and not (p_proposal -> 'patch' ? 'amount') then
    return private.lines_up_to_date(p_proposal, p_expense, now);
  elsif jsonb_typeof(p_proposal -> 'splits') is distinct from 'array' or p_proposal ? 'items' or rest <= 0 then
    return p_proposal;
  elsif modes <@ '{prorated}' then
    shares := private.share_by_days(rest, (now -> 'split_days' -> 'home') - gone, now -> 'splits');
  elsif modes <@ '{equal,selected}' then
    shares := private.share_equal(rest, array(
      (select unnest(private.sharers((now -> 'splits') - gone))
        except (select unnest(before) except select unnest(wanted)))
      union
      (select unnest(wanted) except select unnest(before) except select unnest(gone::uuid[]))
    ));
  end if;
  if private.total_of(shares) is distinct from rest then
    return p_proposal;
  end if;
  return p_proposal || jsonb_build_object('splits', (
    select jsonb_agg(jsonb_build_object('user_id', key, 'amount', value::numeric / 100))
    from jsonb_each_text(kept || shares) where value::bigint <> 0
  ));
end $$;

-- A request for lines keeps those that its author saw.
create or replace function private.name_claimed_spots() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  new.proposal := private.with_claimed_spots(new.proposal);
  if jsonb_typeof(new.proposal -> 'items') = 'array' then
    new.proposal := new.proposal
      || jsonb_build_object('lines', private.expense_state(new.expense_id) -> 'items');
  end if;
  return new;
end $$;
