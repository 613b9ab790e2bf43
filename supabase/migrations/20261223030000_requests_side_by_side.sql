-- A request says what its author wants changed. Whatever else has changed since stays: two people who each ask to be
-- taken off an expense both end up off it.

-- The proposal with shares that fit the expense as it is now, where its way of splitting gives them.
create function private.brought_up_to_date(p_proposal jsonb, p_expense public.expenses) returns jsonb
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
  if jsonb_typeof(p_proposal -> 'splits') is distinct from 'array' or p_proposal ? 'items' or rest <= 0 then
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

create or replace function private.resolve_expense_edit(p_edit uuid, p_approve boolean, p_seen jsonb) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  me constant uuid := private.me();
  expense constant public.expenses :=
    private.hold_expense((select expense_id from public.expense_edits where id = p_edit), 'WE001');
  edit public.expense_edits;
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
        if private.moved_since(expense.id, edit.proposal) or p_seen <> edit.changes then
          edit.proposal := private.brought_up_to_date(edit.proposal, expense);
          update public.expense_edits set
            changes = private.try_change(edit),
            proposal = edit.proposal || jsonb_build_object('base', (
              select coalesce(jsonb_object_agg(key, private.expense_state(expense.id) -> key), '{}')
              from jsonb_object_keys(edit.proposal -> 'base') key
            ))
          where id = p_edit;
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
