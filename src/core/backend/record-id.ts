import { randomUuid } from '@/platform/random';

const UUID = /^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/i;

export const isRecordId = (value: unknown): value is string => typeof value === 'string' && UUID.test(value);

/** The id of a record that a link names; null for anything that can't be one, which the backend would refuse. */
export const recordId = (param: string | string[] | undefined): string | null =>
  isRecordId(param) ? param : null;

/**
 * An id for a new record. It begins with the time: what ties elsewhere stands by id, and so in the order in which it was
 * made, as the seats of a new house do.
 */
export function newRecordId(): string {
  const time = Date.now().toString(16).padStart(12, '0');
  return `${time.slice(0, 8)}-${time.slice(8)}-7${randomUuid().slice(15)}`;
}
