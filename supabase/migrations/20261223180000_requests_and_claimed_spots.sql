-- What the author of a request saw of the lines and weights also follows a spot to whoever claims it.
alter function private.merge_proposal(jsonb, uuid, uuid) rename to merge_wishes;

create function private.merge_proposal(p_proposal jsonb, p_from uuid, p_to uuid) returns jsonb
language sql immutable set search_path = '' as $$
  select private.merge_wishes(p_proposal, p_from, p_to)
    || case when jsonb_typeof(p_proposal -> 'weights') = 'object'
      then jsonb_build_object('weights', private.merge_key(p_proposal -> 'weights', p_from, p_to)) else '{}' end
    || case when jsonb_typeof(p_proposal -> 'lines') = 'object' then jsonb_build_object('lines', (
      select coalesce(jsonb_object_agg(key, line || case when line -> 'owners' ? p_from::text then (
        select to_jsonb(merged) from private.merge_owners(
          array(select jsonb_array_elements_text(line -> 'owners'))::uuid[],
          case when jsonb_typeof(line -> 'units') = 'array'
            then array(select jsonb_array_elements_text(line -> 'units'))::integer[] end,
          p_from, p_to
        ) merged
      ) else '{}' end), '{}')
      from jsonb_each(p_proposal -> 'lines') as seen (key, line)
    )) else '{}' end
$$;

-- Requests from before weights were kept ask for theirs as a whole.
update public.expense_edits set proposal = proposal || '{"weights": null}'
where status = 'pending' and proposal -> 'patch' ? 'split_weights' and not proposal ? 'weights';
