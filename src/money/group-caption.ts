/*
 * Captions a group tile: active trips say so, anything else shows its member count.
 */
import { plural } from './text';

export function groupTileCaption(group: {
  type: string;
  status?: string | null;
  member_count: number;
}): string {
  const running = group.type === 'trip' && group.status === 'active';
  return running ? 'Active trip' : plural(group.member_count, 'member');
}
