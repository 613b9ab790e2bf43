/** The sheet routes as high as their content: their grabber is close at hand, so the phone draws no close control. */
export const COMPACT_SHEET_ROUTES: readonly string[] = [
  'app-alert',
  'invite',
  'housemate-menu',
  'filter-expenses',
  'meal',
  'add-placeholder',
  'trip-invite',
  'trip-guest',
  'join-trip',
  'group-note',
  'alert-until/[id]',
];

export function isCompactSheetRoute(name: string | undefined): boolean {
  return name !== undefined && COMPACT_SHEET_ROUTES.includes(name);
}
