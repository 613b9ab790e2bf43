-- When two people have asked for changes of one receipt, its shares follow from the lines as they are after both.

-- What somebody has changed about a list of people, done to the list as it is now.
create function private.changed_people(p_now uuid[], p_seen uuid[], p_asked uuid[]) returns uuid[]
language sql immutable set search_path = '' as $$
  select array(
    (select unnest(p_now) except (select unnest(p_seen) except select unnest(p_asked)))
    union (select unnest(p_asked) except select unnest(p_seen))
    order by 1
  )
$$;

-- What the lines of a receipt cost each of their owners, down to parts of a cent. Units that nobody took cost nobody.
create function private.own_parts(p_lines jsonb) returns table (person uuid, cents numeric)
language sql immutable set search_path = '' as $$
  select owner.id::uuid, (line ->> 'price')::numeric * case jsonb_typeof(line -> 'units')
    when 'array' then (line -> 'units' ->> (owner.place - 1)::integer)::numeric / (line ->> 'quantity')::numeric
    else 1.0 / jsonb_array_length(line -> 'owners') end
  from jsonb_each(p_lines) as one (key, line),
    jsonb_array_elements_text(line -> 'owners') with ordinality as owner (id, place)
$$;

-- Who shares the rest of a receipt is not stored: it is whoever pays more than their own lines explain. Null without a
-- rest.
create function private.rest_sharers(p_lines jsonb, p_shares jsonb) returns uuid[]
language sql immutable set search_path = '' as $$
  select array_agg(share.key::uuid) from jsonb_each_text(p_shares) as share
  where share.value::bigint > coalesce(
    (select sum(ceil(round(cents, 6))) from private.own_parts(p_lines) where person = share.key::uuid), 0
  )
$$;

create function private.line_payers(p_line jsonb, p_rest_sharers uuid[]) returns uuid[]
language sql immutable set search_path = '' as $$
  select coalesce(
    nullif(array(select jsonb_array_elements_text(p_line -> 'owners'))::uuid[], '{}'), p_rest_sharers
  )
$$;

-- Whoever has left keeps their old share, and an odd cent stays with whoever has one to spare in the old shares. Null
-- when the lines come to more than the total.
create function private.share_receipt(
  p_group uuid, p_total bigint, p_lines jsonb, p_rest_sharers uuid[], p_old jsonb
) returns jsonb
language sql stable security definer set search_path = '' as $$
  with part as (
    select person, cents from private.own_parts(p_lines)
    union all
    select unnest(p_rest_sharers), (p_total - coalesce((select sum(cents) from private.own_parts(p_lines)), 0))
      / cardinality(p_rest_sharers)
  ), kept as (
    select private.of_left(p_group, p_old) as shares
  ), whole as (
    select person::text, sum(cents) as cents, p_total - private.total_of(shares) as total
    from part, kept where not shares ? person::text group by person, shares
  ), levelled as (
    select person, total, round(cents + (total - sum(cents) over ()) / count(*) over (), 6) as cents from whole
  ), ranked as (
    select person, floor(cents) as base, total - sum(floor(cents)) over () as odd, row_number() over (
      order by cents > floor(cents) desc, (p_old ->> person)::bigint > floor(cents) desc nulls last, person collate "C"
    ) as turn
    from levelled
  )
  select shares || (select jsonb_object_agg(person, (base + (turn <= odd)::integer)::bigint) from ranked) from kept
  where p_total >= (select coalesce(round(sum(cents), 6), 0) from private.own_parts(p_lines))
$$;

-- The lines that the author has changed, among all others as they are now.
create or replace function private.lines_up_to_date(p_proposal jsonb, p_expense public.expenses, p_now jsonb)
returns jsonb
language plpgsql stable security definer set search_path = '' as $$
declare
  payer constant uuid := (p_proposal -> 'base' ->> 'paid_by')::uuid;
  sent constant jsonb := (
    select coalesce(jsonb_object_agg(coalesce(value ->> 'id', place::text), private.line_state(value, payer)), '{}')
    from jsonb_array_elements(p_proposal -> 'items') with ordinality as line (value, place)
  );
  saw constant uuid[] := private.rest_sharers(p_proposal -> 'lines', p_proposal -> 'base' -> 'splits');
  wants constant uuid[] := private.rest_sharers(sent, private.read_shares(p_proposal -> 'splits'));
  sent_rest constant uuid[] := coalesce(wants, saw, private.sharers(p_now -> 'splits'));
  seen_rest constant uuid[] := coalesce(saw, sent_rest);
  now_rest constant uuid[] := coalesce(private.rest_sharers(p_now -> 'items', p_now -> 'splits'), seen_rest);
  -- Two ways of dividing one line by units, or nobody left who would pay for it.
  unclear constant jsonb := '{"is_personal": true, "personal_user_ids": []}';
  lines jsonb;
  shares jsonb;
begin
  select coalesce(jsonb_agg(
    case
      when asked.line is null or asked.state = seen.state then stored.line
      when stored.line is null or stored.state = seen.state or stored.state = asked.state then asked.line
      when 'array' in (jsonb_typeof(stored.state -> 'units'), jsonb_typeof(asked.state -> 'units')) then unclear
      else asked.line || jsonb_build_object('is_personal', true, 'personal_user_ids', private.changed_people(
        private.line_payers(stored.state, now_rest),
        private.line_payers(seen.state, seen_rest),
        private.line_payers(asked.state, sent_rest)
      ))
    end order by coalesce(asked.place, 1000 + stored.place)
  ), '[]') into lines
  from (
    select id::text as key, to_jsonb(item) - '{expense_id,house_id,position}'::text[] as line, position as place,
      p_now -> 'items' -> id::text as state
    from public.expense_items item where expense_id = p_expense.id
  ) as stored
  full join (
    select value ->> 'id' as key, value as line, ordinality as place, private.line_state(value, payer) as state
    from jsonb_array_elements(p_proposal -> 'items') with ordinality
  ) as asked using (key)
  left join (select key, value as state from jsonb_each(p_proposal -> 'lines')) as seen using (key)
  -- Neither what the author has removed, nor what others have removed and the author left alone.
  where seen.state is null or asked.line is not null and (stored.line is not null or asked.state <> seen.state);

  shares := private.share_receipt(
    p_expense.house_id, round(coalesce((p_proposal -> 'patch' ->> 'amount')::numeric, p_expense.amount) * 100)::bigint,
    (
      select coalesce(jsonb_object_agg(place, private.line_state(value, p_expense.paid_by)), '{}')
      from jsonb_array_elements(lines) with ordinality as line (value, place)
    ),
    private.changed_people(now_rest, seen_rest, sent_rest), p_now -> 'splits'
  );
  if shares is null or exists (
    select from jsonb_array_elements(lines) line
    where line @> '{"is_personal": true}' and line -> 'personal_user_ids' = '[]'
  ) then
    perform private.refuse_expense('WE020');
  end if;
  return p_proposal || jsonb_build_object('items', lines, 'lines', p_now -> 'items', 'splits', (
    select jsonb_agg(jsonb_build_object('user_id', key, 'amount', value::numeric / 100))
    from jsonb_each_text(shares) where value::bigint <> 0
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
  shares jsonb;
begin
  if modes <@ '{custom}' and p_proposal ? 'lines' then
    return private.lines_up_to_date(p_proposal, p_expense, now);
  elsif jsonb_typeof(p_proposal -> 'splits') is distinct from 'array' or p_proposal ? 'items' or rest <= 0 then
    return p_proposal;
  elsif modes <@ '{prorated}' then
    shares := private.share_by_days(rest, (now -> 'split_days' -> 'home') - gone, now -> 'splits');
  elsif modes <@ '{equal,selected}' then
    shares := private.share_equal(rest, private.changed_people(
      private.sharers((now -> 'splits') - gone), private.sharers(seen -> 'splits'),
      private.sharers(private.read_shares(p_proposal -> 'splits') - gone)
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
