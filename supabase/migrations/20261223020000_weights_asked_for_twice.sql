-- The weights as they are now, but for those that the author has changed: they become what was asked for, also when
-- somebody else has changed them alike meanwhile. Whoever others have taken off since stays off.
create or replace function private.changed_weights(p_now jsonb, p_seen jsonb, p_asked jsonb) returns jsonb
language sql immutable set search_path = '' as $$
  select jsonb_object_agg(person, case
    when asked = seen or seen > 0 and now = 0 then now
    else asked
  end)
  from (
    select person, coalesce((p_now ->> person)::numeric, 0) as now, coalesce((p_seen ->> person)::numeric, 0) as seen,
      coalesce((p_asked ->> person)::numeric, 0) as asked
    from jsonb_object_keys(p_now || p_seen || p_asked) person
  ) as one
$$;
