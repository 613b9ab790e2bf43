import { isRecordId } from '@/core/backend/record-id';

const VIA = ['code', 'link', 'qr', 'email', 'invite', 'claim'] as const;
const CONTEXT = ['house', 'trip', 'personal'] as const;
const METHOD = ['apple', 'google', 'email'] as const;

/** A list names the values that a property may have. */
type PropertyKind = readonly string[] | 'uuid' | 'count' | 'bool';

/** All that the app ever reports of its use, and which properties go with it. */
const EVENTS = {
  signed_up: { method: METHOD },
  signed_in: { method: METHOD },
  house_created: { house_id: 'uuid' },
  house_joined: { house_id: 'uuid', via: VIA },
  trip_created: { trip_id: 'uuid' },
  trip_joined: { trip_id: 'uuid', via: VIA },
  invite_sent: {
    channel: ['email', 'share', 'in_app'],
    target: ['house', 'trip', 'house_spot', 'trip_spot', 'friend', 'ledger', 'app'],
    count: 'count',
  },
  expense_added: {
    kind: ['manual', 'receipt', 'iou'],
    split: ['equal', 'selected', 'prorated', 'custom', 'shares', 'exact', 'itemised'],
    context: CONTEXT,
    house_id: 'uuid',
    trip_id: 'uuid',
    items: 'count',
  },
  receipt_scanned: { result: ['ok', 'failed', 'limit'], context: CONTEXT },
  settle_up_recorded: {
    context: CONTEXT,
    step: ['locked_in', 'recalculated', 'received', 'payment', 'reopened'],
    house_id: 'uuid',
    trip_id: 'uuid',
    transfers: 'count',
  },
  rating_prompted: { step: ['locked_in', 'received', 'payment'] },
  friend_added: {
    via: ['request', 'accept', 'account', 'name', 'code', 'housemate', 'ledger_invite'],
  },
} as const satisfies Record<string, Record<string, PropertyKind>>;

type Value<Kind> = Kind extends readonly (infer Text)[]
  ? Text
  : Kind extends 'uuid'
    ? string
    : Kind extends 'count'
      ? number
      : boolean;

export type UsageEvent = keyof typeof EVENTS;
export type UsageProps<Event extends UsageEvent = UsageEvent> = {
  [Name in keyof (typeof EVENTS)[Event]]?: Value<(typeof EVENTS)[Event][Name]> | null;
};

type Props = Record<string, unknown>;
export type AllowedProps = Record<string, string | number | boolean>;

function valueFits(kind: PropertyKind, value: unknown): boolean {
  if (kind === 'uuid') return isRecordId(value);
  if (kind === 'count') return Number.isInteger(value) && Number(value) >= 0 && Number(value) <= 1000;
  if (kind === 'bool') return typeof value === 'boolean';
  return typeof value === 'string' && kind.includes(value);
}

const kindsOf = (event: string): Readonly<Record<string, PropertyKind>> | null =>
  Object.hasOwn(EVENTS, event) ? EVENTS[event as UsageEvent] : null;

const allowed = (kinds: Readonly<Record<string, PropertyKind>>, name: string, value: unknown) =>
  Object.hasOwn(kinds, name) && valueFits(kinds[name]!, value);

const pick = (props: Props, keep: (name: string, value: unknown) => boolean): Props =>
  Object.fromEntries(Object.entries(props).filter(([name, value]) => keep(name, value)));

/** The properties that may be recorded with an event; null for an event that is never recorded. */
export function sanitizeProps(event: string, props: Props = {}): AllowedProps | null {
  const kinds = kindsOf(event);
  return kinds && (pick(props, (name, value) => allowed(kinds, name, value)) as AllowedProps);
}

/** What the client kit may tell of the app and the phone. */
export const DEVICE_PROPS = [
  '$app_build',
  '$app_name',
  '$app_namespace',
  '$app_version',
  '$device_manufacturer',
  '$device_name',
  '$device_model',
  '$device_type',
  '$os_name',
  '$os_version',
  '$is_emulator',
];

const KIT_EVENTS = [
  '$screen',
  '$identify',
  '$opt_in',
  'Application Installed',
  'Application Updated',
  'Application Opened',
  'Application Became Active',
  'Application Backgrounded',
];
const KIT_PROPS = [
  ...DEVICE_PROPS,
  '$lib',
  '$lib_version',
  '$session_id',
  '$window_id',
  '$device_id',
  '$anon_distinct_id',
  '$is_identified',
  '$process_person_profile',
  '$screen_name',
  '$geoip_disable',
];
const KIT_EVENT_PROPS = ['previous_version', 'previous_build', 'version', 'build'];

/** An event as the client kit is about to send it. */
type OutgoingEvent = { event: string; properties?: Props; $set?: unknown; $set_once?: unknown };

/** The last look at everything that leaves the phone; null keeps it here. */
export function filterOutgoing<Event extends OutgoingEvent>(
  outgoing: Event | null,
  sendingAllowed: boolean,
): Omit<Event, '$set' | '$set_once'> | null {
  if (!outgoing || !sendingAllowed) return null;
  const kinds = kindsOf(outgoing.event);
  if (!kinds && !KIT_EVENTS.includes(outgoing.event)) return null;
  const properties = pick(outgoing.properties ?? {}, (name, value) => {
    if (name.startsWith('$')) return KIT_PROPS.includes(name);
    if (name === 'country') return typeof value === 'string' && /^[A-Z]{2}$/.test(value);
    return kinds ? allowed(kinds, name, value) : KIT_EVENT_PROPS.includes(name);
  });
  const { $set, $set_once, ...event } = outgoing;
  return { ...event, properties: { ...properties, $geoip_disable: true } };
}
