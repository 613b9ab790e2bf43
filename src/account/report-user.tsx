/*
 * Shows the form for reporting another account: a reason to pick, optional details and a send
 * button. The account's id comes from the route and also names the draft, so each reported account
 * has its own unfinished report. Edits go into one report object that is kept as a draft until
 * sending succeeds; then the sheet closes with a toast.
 */
import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { View } from 'react-native';
import { draftKey } from '@/core/drafts/draft-store';
import { useKeepDraft, useSheetDraft } from '@/core/drafts/use-sheet-draft';
import { REPORT_REASONS, type ReportReason, reportUser } from '@/core/people/reports';
import { useSession } from '@/core/session/session-provider';
import { showProblem } from '@/shell/alerts';
import { useLeave } from '@/shell/navigation/leave';
import { Button, Chip, colors, Input, Screen, SHEET_HEADER_TOP, SheetHeader, space, Text } from '@/ui';
import { DraftRestored } from '@/ui/states';
import { showToast } from '@/ui/toasts';

const DETAILS_MAX = 1000;

/**
 * The reason is null until a chip is pressed, and both the button and send wait for it. The
 * details may stay empty.
 */
type Report = { reason: ReportReason | null; details: string };
/**
 * Shared as the starting value and for clearing, so it must not be changed in place; the edits
 * below make copies.
 */
const BLANK: Report = { reason: null, details: '' };

/** Tells the maker about an account; the person is not told. */
export function ReportUser() {
  const { id } = useLocalSearchParams<{ id?: string }>();
  // The key gives another id a fresh form with its own draft. A missing or empty id becomes null,
  // which leaves the button disabled.
  return <ReportForm key={id} reportedId={id || null} />;
}

function ReportForm({ reportedId }: { reportedId: string | null }) {
  const close = useLeave('/');
  const { session } = useSession();
  const draft = useSheetDraft<Report>(reportedId && draftKey('report-user', reportedId));
  const [report, setReport] = useState(draft.initial ?? BLANK);
  const [sending, setSending] = useState(false);
  const { reason, details } = report;
  // Details made up of spaces count as empty, so without a reason they are nothing worth keeping.
  useKeepDraft(draft, report, !reason && !details.trim());

  async function send(): Promise<void> {
    // Repeats the button's conditions and adds the session. The retry below calls send directly,
    // without passing the button, so the check belongs here.
    if (!session || !reportedId || !reason) return;
    setSending(true);
    try {
      await reportUser({ reportedId, reason, details });
      // Comes after the report has gone out; if reportUser throws, the draft is still there for
      // another try.
      draft.commit();
      showToast('Thanks, we’ll look into it');
      close();
    } catch (error) {
      showProblem({
        title: 'Couldn’t send the report',
        nothingChanged: 'Nothing was sent.',
        error,
        ghost: 'page',
        retry: () => void send(),
      });
    }
    // Reached after success and failure alike, so the button does not go on loading once a problem
    // has been shown.
    setSending(false);
  }

  return (
    <Screen style={{ paddingTop: SHEET_HEADER_TOP }}>
      <SheetHeader title="Report" onClose={close} />
      {draft.restored && (
        <View style={{ marginBottom: space[4] }}>
          <DraftRestored
            onClear={() => {
              // Two steps, as the kept draft and the report on screen are separate; clearing one
              // does not empty the other.
              draft.clear();
              setReport(BLANK);
            }}
          />
        </View>
      )}
      <Text variant="caption" color={colors.textMuted} style={{ marginBottom: space[3] }}>
        What is the problem?
      </Text>
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: space[2], marginBottom: space[5] }}>
        {REPORT_REASONS.map(({ key, label }) => (
          <Chip
            key={key}
            label={label}
            selected={key === reason}
            onPress={() => setReport({ ...report, reason: key })}
          />
        ))}
      </View>
      <Input
        label="What happened? (optional)"
        placeholder="Anything that helps us understand"
        value={details}
        onChangeText={(text) => setReport({ ...report, details: text })}
        multiline
        maxLength={DETAILS_MAX}
        style={{ minHeight: 110 }}
        containerStyle={{ marginBottom: space[5] }}
      />
      <Button
        title="Send report"
        disabled={!reason || !reportedId}
        loading={sending}
        onPress={() => void send()}
      />
      <Text variant="caption" color={colors.textFaint} style={{ marginTop: space[4], textAlign: 'center' }}>
        Reports go to Orvik Studio. The person is not told.
      </Text>
    </Screen>
  );
}
