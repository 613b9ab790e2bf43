/*
 * Composes an alert for the whole house and sends it with a last day. The form mounts only when
 * there is both a house and a session. It starts from a draft kept per house, hands its current
 * text and day to useKeepDraft on each render, and commits the draft once the alert is sent. A
 * failed send leaves the sheet open with its fields as they were.
 */
import { useRef, useState } from 'react';
import { type TextInput, View } from 'react-native';
import { draftKey } from '@/core/drafts/draft-store';
import { useKeepDraft, useSheetDraft } from '@/core/drafts/use-sheet-draft';
import { useSession } from '@/core/session/session-provider';
import { addDays, todayStr } from '@/money/dates';
import { showProblem } from '@/shell/alerts';
import { NotFoundSheet } from '@/shell/fallback/not-found';
import { useLeave } from '@/shell/navigation/leave';
import {
  Button,
  colors,
  Input,
  iconSize,
  Screen,
  SHEET_HEADER_TOP,
  SheetFoot,
  SheetHeader,
  space,
  Text,
} from '@/ui';
import { DatePicker } from '@/ui/days';
import { Icon } from '@/ui/icons/icon';
import { DraftRestored } from '@/ui/states';
import { sendAlert } from './alert-data';
import { alertExpiryFromDate, DEFAULT_ALERT_DAYS } from './alert-rules';

const MAX_LENGTH = 500;
type Draft = { body: string; until: string };

/** Tells the whole house something. */
export function NewAlert() {
  const { house, session } = useSession();
  if (!house || !session) return <NotFoundSheet title="Tell the house" />;
  return <Composer houseId={house.id} userId={session.user.id} />;
}

function Composer({ houseId, userId }: { houseId: string; userId: string }) {
  const close = useLeave('/alerts');
  const draft = useSheetDraft<Draft>(draftKey('new-alert', houseId));
  // Taken once at mount, so the check on the kept day and the picker's minimum use the same day.
  const [tomorrow] = useState(() => addDays(todayStr(), 1));
  const usualEnd = () => addDays(todayStr(), DEFAULT_ALERT_DAYS);
  const [body, setBody] = useState(draft.initial?.body ?? '');
  // A kept day counts only if it is tomorrow or later. If today is the 10th, a draft that says the
  // 14th keeps it, while one that says the 9th gets the usual end instead.
  const [until, setUntil] = useState(() => {
    const kept = draft.initial?.until;
    return kept && kept >= tomorrow ? kept : usualEnd();
  });
  // One object whose identity lasts as long as the composer, so each attempt from this sheet,
  // retries included, passes sendAlert the same reference.
  const [form] = useState({});
  const [sending, setSending] = useState(false);
  // Holds back the error for empty text until a blank send has been tried. It stays true
  // afterwards, so clearing the field again brings the error back at once.
  const [tried, setTried] = useState(false);
  const field = useRef<TextInput>(null);
  const blank = body.trim() === '';
  useKeepDraft(draft, { body, until }, blank);

  async function send(): Promise<void> {
    if (sending) return;
    if (blank) {
      setTried(true);
      requestAnimationFrame(() => field.current?.focus());
      return;
    }
    setSending(true);
    try {
      await sendAlert(houseId, userId, body, alertExpiryFromDate(until), form);
      // Must follow the awaited send: if that throws, this line is skipped and the draft stays
      // uncommitted for another try.
      draft.commit();
      close();
    } catch (error) {
      showProblem({
        title: 'Couldn’t send the alert',
        nothingChanged: 'Nothing was sent.',
        error,
        ghost: 'chat',
        // This closure belongs to the render that started the send, where sending was still false,
        // so the guard at the top of send lets the retry through. It also sends the text and day
        // of that render.
        retry: () => void send(),
      });
    }
    setSending(false);
  }

  return (
    <Screen style={{ paddingTop: SHEET_HEADER_TOP, gap: space[3] }}>
      <SheetHeader title="Tell the house" onClose={close} />
      {draft.restored && (
        <DraftRestored
          onClear={() => {
            draft.clear();
            setBody('');
            setUntil(usualEnd());
          }}
        />
      )}
      <Input
        ref={field}
        accessibilityLabel="Alert"
        placeholder="Water is off between 9 and 2 tomorrow…"
        value={body}
        onChangeText={setBody}
        multiline
        maxLength={MAX_LENGTH}
        error={tried && blank ? 'Say what’s happening' : undefined}
        style={{ minHeight: 104, maxHeight: 176, textAlignVertical: 'top' }}
      />
      <View style={{ flexDirection: 'row', alignItems: 'center', gap: space[2] }}>
        <Icon name="calendar-outline" size={iconSize.sm} color={colors.textMuted} />
        <Text variant="caption" color={colors.textMuted}>
          Show until
        </Text>
      </View>
      <DatePicker
        value={until}
        onChange={setUntil}
        chips="none"
        trigger="icon"
        accessibilityLabel="Show until"
        minimumDate={tomorrow}
      />
      <SheetFoot>
        <Button title="Send alert" icon="send" loading={sending} onPress={() => void send()} />
      </SheetFoot>
    </Screen>
  );
}
