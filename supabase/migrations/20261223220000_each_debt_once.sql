-- Of several equal debts, as many count as either side has noted.

drop function private.drop_noted_twice;

-- A debt or a payment of one amount that both noted, on the same day or the next, is one: it counts once. Takes what
-- stands in the other one's shared row out of the person's own rows for them, that of their name included. Payments
-- since the two last shared a ledger are not looked at here: private.join_carried counts those together. Each line makes
-- up for one only: a row whose lines have been compared already is left out.
create function private.drop_noted_twice(
  p_user uuid, p_row uuid, p_other uuid, p_other_row uuid, p_compared uuid default null
) returns void
language plpgsql security definer set search_path = '' as $$
declare
  own_rows constant uuid[] := array(
    select id from public.personal_friends friend
    where owner_id = p_user and linked_user_id is null and coalesce(unlinked_user_id, p_other) = p_other
      and id is distinct from p_compared and (
        id = p_row or unlinked_user_id = p_other or exists (
          select from public.personal_invites
          where from_friend = friend.id and to_user = p_other
            and accepted_at is null and declined_at is null and expires_at > now()
        ) or unlinked_user_id is null and exists (
          select from public.profiles account
          where account.id = p_other and lower(friend.name) in (lower(account.name), '@' || account.username)
        )
      )
  );
  known record;
begin
  for known in
    select entry.*, case kind
      when 'they_owe' then 'i_owe' when 'i_owe' then 'they_owe' when 'they_paid' then 'i_paid' else 'they_paid'
    end as mirrored
    from public.personal_entries entry join public.personal_friends friend on friend.id = friend_id
    where friend_id = p_other_row and not carry and not correction and split_id is null
      and settlement_transfer_id is null and (kind like '%owe' or unlinked_user_id is distinct from p_user)
    order by occurred_on, entry.created_at
  loop
    delete from public.personal_entries where id = (
      select id from public.personal_entries
      where friend_id = any (own_rows) and kind = known.mirrored and amount = known.amount
        and abs(occurred_on - known.occurred_on) <= 1
        and not carry and not correction and split_id is null and settlement_transfer_id is null
      order by abs(occurred_on - known.occurred_on), created_at limit 1
    );
  end loop;
end $$;

create or replace function private.link_rows(
  p_user uuid, p_row uuid, p_other uuid, p_other_row uuid, p_asked boolean default true
) returns uuid
language plpgsql security definer set search_path = '' as $$
declare
  user_row uuid;
  other_row uuid;
begin
  perform private.hold_pair(p_user, p_other);
  perform private.need_linkable(p_user, p_other);
  other_row := private.row_for(p_other, p_user, p_other_row, p_asked, p_asked);
  perform private.drop_noted_twice(p_user, p_row, p_other, other_row);
  user_row := private.row_for(p_user, p_other, p_row, p_row is not null, p_asked);
  perform private.drop_noted_twice(p_other, p_other_row, p_user, user_row, other_row);
  perform private.join_carried(user_row, other_row);
  update public.personal_friends
  set linked_user_id = case id when user_row then p_other else p_user end,
    linked_friend_id = case id when user_row then other_row else user_row end,
    unlinked_user_id = null, unlinked_at = null
  where id in (user_row, other_row);
  perform private.show_splits(user_row), private.show_splits(other_row);
  update public.personal_invites
  set accepted_at = now(), to_user = case from_user when p_user then p_other else p_user end
  where accepted_at is null and declined_at is null and expires_at > now() and (
    from_friend in (user_row, other_row)
    or (from_user = p_user and (to_user = p_other or to_email = private.email_of(p_other)))
    or (from_user = p_other and (to_user = p_user or to_email = private.email_of(p_user)))
  );
  return other_row;
end $$;
