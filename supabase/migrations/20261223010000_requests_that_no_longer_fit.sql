-- A request that waited never leaves shares that the expense does not explain, and whoever was taken off stays off.

-- The weights as they are now, with what the author has changed about them. Whoever was taken off, by the author or by
-- others since, has none.
create or replace function private.changed_weights(p_now jsonb, p_seen jsonb, p_asked jsonb) returns jsonb
language sql immutable set search_path = '' as $$
  select jsonb_object_agg(person, weight) from (
    select person, case
      when (p_seen ->> person)::numeric > 0
        and 0 in (coalesce((p_now ->> person)::numeric, 0), coalesce((p_asked ->> person)::numeric, 0)) then 0
      else greatest(sum(weight), 0)
    end as weight from (
      select key as person, value::numeric as weight from jsonb_each_text(p_now)
      union all select key, value::numeric from jsonb_each_text(p_asked)
      union all select key, -value::numeric from jsonb_each_text(p_seen)
    ) as part group by person
  ) as one
$$;

-- The proposal with shares that fit the expense as it is now, where its way of splitting gives them. What cannot fit
-- has to be asked for again.
create or replace function private.brought_up_to_date(p_proposal jsonb, p_expense public.expenses) returns jsonb
language plpgsql stable security definer set search_path = '' as $$
declare
  now constant jsonb := private.expense_state(p_expense.id);
  seen constant jsonb := p_proposal -> 'base';
  patch constant jsonb := coalesce(nullif(p_proposal -> 'patch', 'null'), '{}');
  modes constant text[] := array[
    p_expense.split_mode, seen ->> 'split_mode', coalesce(patch ->> 'split_mode', p_expense.split_mode)
  ];
  kept constant jsonb := private.of_left(p_expense.house_id, now -> 'splits');
  gone constant text[] := array(select jsonb_object_keys(kept));
  rest constant bigint := round(coalesce((patch ->> 'amount')::numeric, p_expense.amount) * 100)
    - private.total_of(kept);
  proposal jsonb := p_proposal;
  weights jsonb := now -> 'split_weights';
  shares jsonb;
begin
  -- Shares made for another way of splitting than the one they would now be stored under. Exact amounts take any.
  if jsonb_typeof(p_proposal -> 'splits') = 'array' and not patch ? 'split_mode' and modes[1] <> modes[2]
    and not modes <@ '{equal,selected}'
    and (p_proposal ? 'items' or modes[1] <> 'shares' or jsonb_typeof(weights) = 'object')
  then
    perform private.refuse_expense('WE020');
  elsif patch ->> 'split_mode' = 'prorated' and modes[1] <> 'prorated'
    and private.sharers(now -> 'splits') <> private.sharers(seen -> 'splits')
  then
    perform private.refuse_expense('WE020'); -- the days of whoever has come in since would count, their share would not
  elsif modes <@ '{custom}' and p_proposal ? 'lines' then
    proposal := private.lines_up_to_date(p_proposal, p_expense, now);
    if exists (
      select from jsonb_array_elements(proposal -> 'splits') share where (share ->> 'amount')::numeric < 0
    ) then
      perform private.refuse_expense('WE020'); -- the lines leave too little for whoever has left
    end if;
    return proposal;
  elsif jsonb_typeof(p_proposal -> 'splits') is distinct from 'array' or p_proposal ? 'items' or rest <= 0 then
    return p_proposal;
  elsif modes <@ '{prorated}' and jsonb_typeof(now -> 'split_days' -> 'home') = 'object' then
    shares := private.share_by_days(rest, (now -> 'split_days' -> 'home') - gone, now -> 'splits');
  elsif modes <@ '{equal,selected}' then
    shares := private.share_equal(rest, private.changed_people(
      private.sharers((now -> 'splits') - gone), private.sharers(seen -> 'splits'),
      private.sharers(private.read_shares(p_proposal -> 'splits') - gone)
    ));
  elsif modes <@ '{shares}' and jsonb_typeof(weights) = 'object' then
    if patch ? 'split_weights' then
      if jsonb_typeof(patch -> 'split_weights') <> 'object' or jsonb_typeof(p_proposal -> 'weights') <> 'object' then
        return p_proposal; -- exact amounts
      end if;
      weights := private.changed_weights(weights, p_proposal -> 'weights', patch -> 'split_weights');
      proposal := jsonb_set(proposal, '{patch,split_weights}', weights)
        || jsonb_build_object('weights', now -> 'split_weights');
    end if;
    shares := private.share_by_days(rest, weights - gone, now -> 'splits');
  end if;
  if shares is null then
    return p_proposal;
  elsif private.total_of(shares) <> rest then
    perform private.refuse_expense('WE020'); -- everybody has been taken off
  end if;
  return proposal || jsonb_build_object('splits', (
    select jsonb_agg(jsonb_build_object('user_id', key, 'amount', value::numeric / 100))
    from jsonb_each_text(kept || shares) where value::bigint <> 0
  ));
end $$;
