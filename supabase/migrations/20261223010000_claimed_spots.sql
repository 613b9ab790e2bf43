-- What a phone sends may name spots that were claimed while it waited there or stood in an open form.

create or replace function private.merge_proposal(p_proposal jsonb, p_from uuid, p_to uuid) returns jsonb
language plpgsql immutable set search_path = '' as $$
declare
  proposal jsonb := p_proposal;
  patch jsonb := p_proposal -> 'patch';
  base jsonb := p_proposal -> 'base';
  line jsonb;
  lines jsonb := '[]';
  merged record;
begin
  if patch ->> 'paid_by' = p_from::text then
    patch := patch || jsonb_build_object('paid_by', p_to);
  end if;
  if jsonb_typeof(patch -> 'split_weights') = 'object' then
    patch := patch || jsonb_build_object('split_weights', private.merge_key(patch -> 'split_weights', p_from, p_to));
  end if;

  if jsonb_typeof(proposal -> 'splits') = 'array' then
    if proposal -> 'splits' @> jsonb_build_array(
      jsonb_build_object('user_id', p_from), jsonb_build_object('user_id', p_to)
    ) and coalesce(patch ->> 'split_mode', 'equal') in ('equal', 'selected', 'shares') then
      patch := coalesce(patch, '{}') || '{"split_mode": "shares", "split_weights": null}';
    end if;
    proposal := proposal || jsonb_build_object('splits', (
      select coalesce(jsonb_agg(jsonb_build_object('user_id', person, 'amount', amount)), '[]')
      from (
        select case share ->> 'user_id' when p_from::text then p_to::text else share ->> 'user_id' end as person,
          sum((share ->> 'amount')::numeric) as amount
        from jsonb_array_elements(proposal -> 'splits') share
        group by 1
      ) shares
      where amount <> 0
    ));
  end if;

  if jsonb_typeof(proposal -> 'items') = 'array' then
    for line in select value from jsonb_array_elements(proposal -> 'items') loop
      if line -> 'personal_user_ids' ? p_from::text then
        select * into merged from private.merge_owners(
          array(select jsonb_array_elements_text(line -> 'personal_user_ids'))::uuid[],
          case when jsonb_typeof(line -> 'owner_units') = 'array'
            then array(select jsonb_array_elements_text(line -> 'owner_units'))::integer[] end,
          p_from, p_to
        );
        line := line || jsonb_build_object('personal_user_ids', merged.owners, 'personal_user_id', merged.owners[1]);
        if merged.units is not null then
          line := line || jsonb_build_object('owner_units', merged.units);
        end if;
      elsif line ->> 'personal_user_id' = p_from::text then
        line := line || jsonb_build_object('personal_user_id', p_to);
      end if;
      lines := lines || jsonb_build_array(line);
    end loop;
    proposal := proposal || jsonb_build_object('items', lines);
  end if;

  if proposal -> 'joiners' ? p_from::text then
    proposal := proposal || jsonb_build_object('joiners', (
      select jsonb_agg(distinct case person when p_from::text then p_to::text else person end)
      from jsonb_array_elements_text(proposal -> 'joiners') person
    ));
  end if;
  -- Nothing has changed since for who asked.
  if base ->> 'paid_by' = p_from::text then
    base := base || jsonb_build_object('paid_by', p_to);
  end if;
  if base -> 'splits' ? p_from::text then
    base := base || jsonb_build_object('splits', private.merge_key(base -> 'splits', p_from, p_to));
  end if;
  return proposal || case when base is null then '{}' else jsonb_build_object('base', base) end
    || case when patch is null then '{}' else jsonb_build_object('patch', patch) end;
end $$;

-- The same proposal with their people in place of such spots.
create function private.with_claimed_spots(p_proposal jsonb) returns jsonb
language plpgsql stable security definer set search_path = '' as $$
declare
  proposal jsonb := p_proposal;
  spot record;
begin
  for spot in
    select id, merged_into from public.profiles where merged_into is not null and id in (
      select named[1]::uuid
      from regexp_matches(p_proposal::text, '"([0-9a-f]{8}(?:-[0-9a-f]{4}){3}-[0-9a-f]{12})"', 'g') named
    )
  loop
    proposal := private.merge_proposal(proposal, spot.id, spot.merged_into);
  end loop;
  return proposal;
end $$;

create or replace function private.create_expense(
  p_id uuid, p_house uuid, p_fields jsonb, p_splits jsonb, p_items jsonb default null
) returns public.expenses
language plpgsql security definer set search_path = '' as $$
declare
  me constant uuid := private.me();
  sent jsonb;
  fields jsonb;
  shares jsonb;
  expense public.expenses;
  stored public.expenses;
begin
  perform from public.houses where id = p_house for key share; -- somebody may be taking over a spot named here
  perform private.need_member(p_house, 'WE005');
  sent := private.with_claimed_spots(jsonb_build_object('patch', p_fields, 'splits', p_splits, 'items', p_items));
  fields := sent -> 'patch';
  shares := private.read_shares(sent -> 'splits');
  select * into stored from public.expenses where id = p_id;
  if stored.id is null then
    if fields ->> 'currency' <> (select currency from public.houses where id = p_house) then
      perform private.refuse_expense('WE021');
    elsif fields @> '{"now": true}'
      and private.of_left(p_house, shares || jsonb_build_object(fields ->> 'paid_by', 0)) <> '{}'
    then
      perform private.refuse_expense('WE022');
    end if;
    select * into expense from jsonb_populate_record(null::public.expenses, (
      select jsonb_object_agg(key, value) from jsonb_each(fields) where key in (
        'paid_by', 'description', 'vendor', 'amount', 'expense_date', 'purchased_at', 'receipt_path', 'receipt_hash',
        'category', 'split_mode', 'split_weights', 'service_period_start', 'service_period_end'
      )
    ));
    expense.id := coalesce(p_id, gen_random_uuid());
    expense.house_id := p_house;
    expense.created_by := me;
    expense.created_at := now();
    if expense.purchased_at < now() + interval '1 day' then -- a phone's clock may be fast
      expense.purchased_at := least(expense.purchased_at, now());
    end if;
    expense := private.checked_expense(expense, private.sharers(shares) || private.owners_in(sent -> 'items'));
    insert into public.expenses select expense.* on conflict (id) do nothing returning * into stored;
    if stored.id is not null then
      perform private.store_shares(stored.id, shares);
      if jsonb_typeof(sent -> 'items') = 'array' then
        perform private.store_items(stored.id, sent -> 'items');
      end if;
      return stored;
    end if;
    select * into stored from public.expenses where id = p_id; -- the same save ran twice at once
  end if;
  if stored.created_by <> me or stored.house_id <> p_house then
    raise exception using errcode = '23505', message = 'That expense is stored already.';
  end if;
  return stored;
end $$;

create or replace function private.apply_expense_change(p_expense uuid, p_proposal jsonb) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  expense constant public.expenses := private.hold_expense(p_expense, 'WE004');
  wanted constant jsonb := private.with_claimed_spots(p_proposal);
  done uuid;
begin
  if expense.deleted_at is not null then
    perform private.refuse_expense('WE004');
  elsif expense.settlement_id is not null then
    perform private.refuse_expense('WE002');
  end if;
  case private.access(p_expense, private.me())
    when 'request' then perform private.refuse_expense('WE007');
    when 'none' then perform private.refuse_expense('WE009');
    else null;
  end case;
  -- The same change again: its first answer was lost.
  select id into done from public.expense_edits
  where expense_id = p_expense and edited_by = private.me() and status = 'approved' and proposal = wanted
    and resolved_at > now() - interval '1 hour'
  order by resolved_at desc limit 1;
  if not private.moved_since(p_expense, wanted) then
    return jsonb_build_object(
      'edit_id', coalesce(private.change_directly(expense, wanted) ->> 'edit_id', done::text)
    );
  elsif done is null then
    perform private.refuse_expense('WE020');
  end if;
  return jsonb_build_object('edit_id', done);
end $$;

create function private.name_claimed_spots() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  new.proposal := private.with_claimed_spots(new.proposal);
  return new;
end $$;

-- Runs before "guard", which tries the request out.
create trigger claimed_spots before insert on public.expense_edits
  for each row when (new.status = 'pending') execute function private.name_claimed_spots();
