import { ask, lookUp } from '@/core/backend/ask';
import { supabase } from '@/core/backend/client';
import { twice } from '@/core/backend/twice';
import { codeOf, failureWords } from '@/core/problems';
import type { GroupRecord } from '@/core/records';

export const HOUSE_NAME_MAX = 80;

/** The columns of a group that its members write themselves. */
export type GroupChange = Partial<
  Pick<
    GroupRecord,
    | 'name'
    | 'currency'
    | 'settings'
    | 'features'
    | 'address'
    | 'addr_unit'
    | 'addr_number'
    | 'addr_street'
    | 'addr_suburb'
    | 'addr_state'
    | 'addr_postcode'
    | 'lat'
    | 'lng'
    | 'place_id'
  >
>;

/** A house or trip of the user's; null when there is none with this id, or they may not see it. */
export async function fetchGroup(id: string): Promise<GroupRecord | null> {
  const { data } = await supabase.from('houses').select('*').eq('id', id).maybeSingle().throwOnError();
  return data;
}

export const fetchMyGroups = (type: GroupRecord['type']) => lookUp('my_groups', { p_type: type });

/** Writes the given columns. Other screens learn of it only when the caller refreshes. */
export async function updateGroupSettings(groupId: string, change: GroupChange): Promise<void> {
  await twice(() => supabase.from('houses').update(change).eq('id', groupId).throwOnError());
}

/** Fails when the note is no longer the one that its writer had before them. */
export const setGroupNote = (groupId: string, note: string, before: string) =>
  twice(() => ask('set_group_note', { p_group: groupId, p_note: note, p_before: before }));

export const isNoteChanged = (error: unknown) => codeOf(error) === 'WG001';

export const setHouseName = (groupId: string, name: string) =>
  twice(() => ask('set_house_name', { p_group: groupId, p_name: name }));

export const houseNameErrorMessage = (error: unknown) => failureWords(error, 'Couldn’t save the house name.');
