-- A debt that both noted counts once, also where one of them is back with a new account.

-- A debt or a payment of one amount that both noted, on the same day or the next, is one: it counts once. Takes what
-- stands in the other one's shared row out of the person's own rows for them, that of their name included: whoever
-- deleted their account may be back with a new one. Payments since the two last shared a ledger are not looked at here:
-- private.join_carried counts those together. Each line makes up for one only: a row whose lines have been compared
-- already is left out.
create or replace function private.drop_noted_twice(
  p_user uuid, p_row uuid, p_other uuid, p_other_row uuid, p_compared uuid default null
) returns void
language plpgsql security definer set search_path = '' as $$
declare
  own_rows constant uuid[] := array(
    select id from public.personal_friends friend
    where owner_id = p_user and linked_user_id is null and id is distinct from p_compared
      and not exists (
        select from public.profiles
        where id = friend.unlinked_user_id and id <> p_other and deleted_at is null
      ) and (
        id = p_row or unlinked_user_id = p_other or exists (
          select from public.personal_invites
          where from_friend = friend.id and to_user = p_other
            and accepted_at is null and declined_at is null and expires_at > now()
        ) or exists (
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
