-- What the author saw stays as sent: a form that was open when a spot in the expense was claimed takes its person for
-- somebody who has left, so its change is refused, and it opens anew.
create or replace function private.with_claimed_spots(p_proposal jsonb) returns jsonb
language plpgsql stable security definer set search_path = '' as $$
declare
  proposal jsonb := p_proposal - 'base';
  spot record;
begin
  for spot in
    select id, merged_into from public.profiles where merged_into is not null and id in (
      select named[1]::uuid
      from regexp_matches(proposal::text, '"([0-9a-f]{8}(?:-[0-9a-f]{4}){3}-[0-9a-f]{12})"', 'g') named
    )
  loop
    proposal := private.merge_proposal(proposal, spot.id, spot.merged_into);
  end loop;
  return proposal || case when p_proposal ? 'base' then jsonb_build_object('base', p_proposal -> 'base') else '{}' end;
end $$;
