-- Two people who each ask for other weights, or one for weights and one for an amount, both get what they asked for.

-- The weights as they are now, with what the author has changed about them.
create function private.changed_weights(p_now jsonb, p_seen jsonb, p_asked jsonb) returns jsonb
language sql immutable set search_path = '' as $$
  select jsonb_object_agg(person, weight) from (
    select person, greatest(sum(weight), 0) as weight from (
      select key as person, value::numeric as weight from jsonb_each_text(p_now)
      union all select key, value::numeric from jsonb_each_text(p_asked)
      union all select key, -value::numeric from jsonb_each_text(p_seen)
    ) as part group by person
  ) as one
$$;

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
  if private.total_of(shares) is distinct from rest then
    return p_proposal;
  end if;
  return proposal || jsonb_build_object('splits', (
    select jsonb_agg(jsonb_build_object('user_id', key, 'amount', value::numeric / 100))
    from jsonb_each_text(kept || shares) where value::bigint <> 0
  ));
end $$;

-- A request keeps the lines and weights that its author saw.
create or replace function private.name_claimed_spots() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  now constant jsonb := private.expense_state(new.expense_id);
begin
  new.proposal := private.with_claimed_spots(new.proposal);
  if jsonb_typeof(new.proposal -> 'items') = 'array' then
    new.proposal := new.proposal || jsonb_build_object('lines', now -> 'items');
  end if;
  if new.proposal -> 'patch' ? 'split_weights' then
    new.proposal := new.proposal || jsonb_build_object('weights', now -> 'split_weights');
  end if;
  return new;
end $$;
