/*
 * Lets an app admin write one message to everybody and send it after a confirmation. Anyone else
 * gets an empty state instead of the form. The form builds one trimmed announcement per render,
 * and that object decides whether Send is enabled, feeds the preview, yields the request id and is
 * what gets sent. The reach caption stands under the preview and is repeated in the confirmation.
 */
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { useAnswer } from '@/core/data/use-answer';
import type { InboxNotificationRecord } from '@/core/inbox/notifications';
import { useSession } from '@/core/session/session-provider';
import { plural } from '@/money/text';
import { randomUuid } from '@/platform/random';
import { useConfirm } from '@/shell/confirm';
import { useLeave } from '@/shell/navigation/leave';
import {
  Button,
  Chip,
  colors,
  EmptyState,
  Input,
  Screen,
  SectionTitle,
  SHEET_HEADER_TOP,
  SheetHeader,
  space,
  Text,
} from '@/ui';
import { showToast } from '@/ui/toasts';
import { InboxRow } from '../inbox/inbox-row';
import { type AnnounceKind, type Announcing, countReach, sendAnnouncement } from './announce-data';

/**
 * The first entry is the starting choice. Its key goes out with the announcement, while the
 * placeholder also serves as the preview's title until one is typed.
 */
const KINDS: readonly { key: AnnounceKind; label: string; blurb: string; placeholder: string }[] = [
  {
    key: 'announcement',
    label: 'Service notice',
    blurb: 'An outage, a version people need. Reaches every phone.',
    placeholder: 'A note from Hovi',
  },
  {
    key: 'news',
    label: 'News & offers',
    blurb: 'Marketing. Every inbox, but only opted-in phones buzz.',
    placeholder: 'Something new in Hovi',
  },
];
/**
 * An entry without a path leaves the path out of the announcement altogether.
 */
const DESTINATIONS: readonly { label: string; path?: string }[] = [
  { label: 'Nowhere' },
  { label: 'House features', path: '/features' },
  { label: 'Settings', path: '/settings' },
  { label: 'Notifications', path: '/notifications' },
  { label: 'Contact us', path: '/feedback' },
];

/** Where the maker's staff write to everybody. */
export function Announce() {
  const close = useLeave('/settings');
  const { session, isAppAdmin } = useSession();
  if (session && isAppAdmin) return <Composer />;
  return (
    <Screen style={{ paddingTop: SHEET_HEADER_TOP }}>
      <SheetHeader onClose={close} />
      <EmptyState
        ghost="page"
        badge="!"
        title="Not for you"
        hint="Only Orvik Studio can send announcements."
      />
    </Screen>
  );
}

function Composer() {
  const close = useLeave('/settings');
  const [kind, setKind] = useState(KINDS[0]!);
  const [title, setTitle] = useState('');
  const [body, setBody] = useState('');
  const [destination, setDestination] = useState(DESTINATIONS[0]!);
  const [sending, setSending] = useState(false);
  // Fixed at mount, so the preview keeps one timestamp while the user types.
  const [openedAt] = useState(() => new Date().toISOString());
  const reach = useReachCaption(kind.key);
  const requestIdFor = useRequestId();
  const confirm = useConfirm();

  // Trimming here means outer spaces change neither the message nor its request id: "Hi " and "Hi"
  // are the same content. A title or body of spaces alone becomes empty and keeps Send disabled.
  const announcing: Announcing = {
    kind: kind.key,
    title: title.trim(),
    body: body.trim(),
    ...(destination.path ? { path: destination.path } : {}),
  };
  const canSend = announcing.title !== '' && announcing.body !== '' && !sending;

  async function send(): Promise<void> {
    if (!canSend) return;
    // Filled in by run and read after the confirmation, whose own result only tells whether to go
    // on.
    let sent = { people: 0, phones: 0 };
    const run = async () => {
      setSending(true);
      try {
        // There is no catch, so a failure passes through the finally block and on to confirm,
        // which was given run. The button stops loading either way.
        sent = await sendAnnouncement(announcing, requestIdFor(announcing));
      } finally {
        setSending(false);
      }
    };
    // When confirm doesn't resolve to a truthy value, the sheet stays open with its text and no
    // toast appears.
    if (!(await confirm('announce.send', { detail: reach }, { run }))) return;
    const inboxes = plural(sent.people, 'inbox', 'inboxes');
    showToast(`Sent: ${inboxes}, ${plural(sent.phones, 'phone', 'phones')} sent for delivery`);
    close();
  }

  // A made-up inbox record, so the preview is drawn by the same InboxRow component the inbox
  // folder provides. Blank fields fall back to sample text, which is not part of what is sent.
  const preview: InboxNotificationRecord = {
    id: 'preview',
    house_id: null,
    kind: kind.key,
    title: announcing.title || kind.placeholder,
    body: announcing.body || 'What you write appears here, in every inbox.',
    path: destination.path ?? null,
    actor_id: null,
    created_at: openedAt,
    read_at: null,
  };
  return (
    <Screen style={{ paddingTop: SHEET_HEADER_TOP }}>
      <SheetHeader title="Tell everyone" onClose={close} />
      <SectionTitle>What kind</SectionTitle>
      <Choices options={KINDS} chosen={kind} onChoose={setKind} />
      <Text variant="caption" color={colors.textMuted} style={{ marginVertical: space[3] }}>
        {kind.blurb}
      </Text>
      <Input
        label="Title"
        placeholder={kind.placeholder}
        value={title}
        onChangeText={setTitle}
        maxLength={120}
      />
      <Input
        label="Message"
        placeholder="Say it plainly. Everyone reads this."
        value={body}
        onChangeText={setBody}
        multiline
        maxLength={500}
        style={{ minHeight: 104, textAlignVertical: 'top' }}
      />
      <SectionTitle>Tapping it opens</SectionTitle>
      <Choices options={DESTINATIONS} chosen={destination} onChoose={setDestination} />
      <SectionTitle>How it lands</SectionTitle>
      <InboxRow item={preview} onPress={() => {}} />
      <Text variant="caption" color={colors.textMuted} style={{ marginBottom: space[4] }}>
        {reach}
      </Text>
      <Button title="Send" disabled={!canSend} loading={sending} onPress={() => void send()} />
    </Screen>
  );
}

/**
 * Selection goes by identity, so chosen has to be one of the objects in options; an equal copy
 * would leave all chips unselected. Labels double as React keys and must differ within a list.
 */
function Choices<Option extends { label: string }>({
  options,
  chosen,
  onChoose,
}: {
  options: readonly Option[];
  chosen: Option;
  onChoose: (option: Option) => void;
}) {
  return (
    <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: space[2] }}>
      {options.map((option) => (
        <Chip
          key={option.label}
          label={option.label}
          selected={option === chosen}
          onPress={() => onChoose(option)}
        />
      ))}
    </View>
  );
}

/** Counted anew for each kind; while it is being counted, and when it can't be, it says so. */
function useReachCaption(kind: AnnounceKind): string {
  // Only the kind matters: countReach sends a fixed title and body, so typing calls for no new
  // count.
  const reach = useAnswer(kind, () => countReach(kind));
  if (!reach) return 'Counting who this reaches…';
  const people = plural(reach.people, 'person', 'people');
  return `Reaches ${people} · ${plural(reach.devices, 'phone buzzes', 'phones buzz')}`;
}

/** One id for the same content, so that a retry is no second announcement; changed content gets another. */
function useRequestId(): (announcing: Announcing) => string {
  // A ref survives renders without causing any. Only the latest content is remembered: asking for
  // A, then B, then A again gives A a new id the second time.
  const last = useRef<{ content: string; id: string } | null>(null);
  return (announcing) => {
    const content = JSON.stringify(announcing);
    // Compared as JSON text because the announcement is a new object on each render, so comparing
    // references would give a retry a new id.
    if (last.current?.content !== content) last.current = { content, id: randomUuid() };
    return last.current.id;
  };
}
