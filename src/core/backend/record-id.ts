const UUID = /^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/i;

/** The id of a record that a link names; null for anything that can't be one, which the backend would refuse. */
export const recordId = (param: string | string[] | undefined): string | null =>
  typeof param === 'string' && UUID.test(param) ? param : null;
