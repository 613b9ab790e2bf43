/*
 * Lets someone change or delete one absence. Saving checks the form, writes the new days and then
 * hands the days before and after to the resplit offer; deleting does the same once confirmed. A
 * write that fails leaves the sheet open for another try, while trouble with the offer afterwards
 * concerns only the bills, as the absence is saved by then. The parent is told before a write
 * starts, so that it keeps this editor in place while the data changes underneath.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { memberOf } from '@/core/groups/find-member';
import { memberPhoto } from '@/core/groups/member-faces';
import type { GroupMemberRecord, GroupRecord } from '@/core/records';
import { addDays, prettyDate, todayStr } from '@/money/dates';
import type { AbsenceChange, AbsenceRange } from '@/money/resplit-by-days';
import { showProblem } from '@/shell/alerts';
import { useConfirm } from '@/shell/confirm';
import { Button, Row, space } from '@/ui';
import type { ConfirmCard } from '@/ui/confirm';
import {
  type AbsenceRecord,
  type AwayLog,
  changeAbsence,
  openAbsenceOf,
  removeAbsence,
  settledPartOf,
} from './absence-data';
import { AbsenceFields } from './absence-fields';
import { showAlreadyAway } from './already-away';
import { earliestStart, endError } from './away-words';
import { showBillsUnchecked } from './bills-unchecked';
import { useResplitOffer } from './use-resplit-offer';

type AbsenceEditorProps = {
  absence: AbsenceRecord;
  log: AwayLog;
  house: GroupRecord;
  members: readonly GroupMemberRecord[];
  viewerId: string;
  isAdmin: boolean;
  /** From just before a write until it has failed; after a success the sheet closes. */
  onWriting: (writing: boolean) => void;
  onOpen: (other: AbsenceRecord) => void;
  onClose: () => void;
};

export function AbsenceEditor(props: AbsenceEditorProps) {
  const { absence, log, house, members, viewerId, isAdmin, onWriting, onClose } = props;
  const { lockedThrough } = log;
  // Set only when the absence is settled in part. With days settled through 10 March, an absence
  // from 5 to 20 March opens with 11 March as its first day, and the days up to the 10th can't be
  // picked.
  const lockedPrefixEnd = settledPartOf(absence, lockedThrough) === 'prefix' ? lockedThrough : null;
  const firstFreeDay = lockedPrefixEnd ? addDays(lockedPrefixEnd, 1) : null;
  // These begin with the saved values and don't follow later props; the parent's key mounts a new
  // editor when the record changes.
  const [personId, setPersonId] = useState(absence.user_id);
  const [awayStart, setAwayStart] = useState(firstFreeDay ?? absence.away_start);
  const [awayEnd, setAwayEnd] = useState(absence.away_end);
  const [saving, setSaving] = useState(false);
  // Taken once, so the day stays the same if midnight passes while the sheet is open.
  const [today] = useState(todayStr);
  const confirm = useConfirm();
  const { offer, sheet } = useResplitOffer({
    houseId: house.id,
    currency: house.currency,
    viewerId,
    members,
    today,
    onClosed: onClose,
  });
  const range: AbsenceRange = { user_id: personId, away_start: awayStart, away_end: awayEnd };
  const untilError = endError(range);

  /** Closes the sheet, after the offer if there is one, or once it is read that the bills weren't checked. */
  async function finish(change: AbsenceChange, subjectId: string): Promise<void> {
    // A retry repeats only the offer, not the write. There is none after an absence has been
    // deleted whole, as no days are left in `after`.
    const retry = change.after ? () => void finish(change, subjectId) : undefined;
    try {
      // When an offer is shown, its `onClosed` closes the sheet; otherwise that has to happen
      // here.
      if (!(await offer(change, subjectId))) onClose();
    } catch (error) {
      showBillsUnchecked(error, retry, onClose);
    }
  }

  async function save(): Promise<void> {
    if (untilError) return;
    // Only an absence without an end can clash. The one being edited is skipped, or saving it
    // while still open would clash with itself.
    const open = awayEnd === null && openAbsenceOf(log.absences, personId, absence.id);
    if (open) {
      const onOpen = () => props.onOpen(open);
      showAlreadyAway({ open, member: memberOf(members, personId), isViewer: personId === viewerId, onOpen });
      return;
    }
    setSaving(true);
    // Has to come before the write: the row may be cut or replaced, and the parent would otherwise
    // swap the editor for a message.
    onWriting(true);
    try {
      await changeAbsence(absence, range, lockedThrough);
    } catch (error) {
      // Lets the parent follow the stored data again, which may have changed if that is why the
      // write was refused.
      onWriting(false);
      setSaving(false);
      showProblem({
        title: 'Couldn’t save your time away',
        ghost: 'calendar',
        nothingChanged: true,
        error,
        retry: () => void save(),
      });
      return;
    }
    // `onWriting` stays true here on purpose, so the editor and its offer survive the reload that
    // follows the write.
    await finish({ before: absence, after: range }, personId);
    setSaving(false);
  }

  async function remove(): Promise<void> {
    // Filled in by `run`: null when the whole row was deleted, or the settled days when only the
    // rest could go.
    let left: AbsenceRange | null = null;
    // Shows the absence as saved, not the edits in the form, because the saved one is what gets
    // deleted.
    const card = deleteCard(absence, memberOf(members, absence.user_id), absence.user_id === viewerId);
    const run = async () => {
      onWriting(true);
      try {
        left = await removeAbsence(absence, lockedThrough);
      } catch (error) {
        onWriting(false);
        // Passed on so that `confirm` learns that the step failed.
        throw error;
      }
    };
    if (await confirm('absence.delete', { card }, { run })) {
      // Takes the person from the record, as another one may be selected in the form by now.
      await finish({ before: absence, after: left }, absence.user_id);
    }
  }

  return (
    <View style={{ gap: space[5] }}>
      <AbsenceFields
        members={members}
        viewerId={viewerId}
        isAdmin={isAdmin}
        personId={personId}
        onPerson={setPersonId}
        awayStart={awayStart}
        awayEnd={awayEnd}
        onStart={setAwayStart}
        onEnd={setAwayEnd}
        minimumDate={firstFreeDay ?? earliestStart(memberOf(members, personId))}
        lockedPrefixEnd={lockedPrefixEnd}
        untilError={untilError}
      />
      <Row style={{ flexWrap: 'wrap', gap: space[3] }}>
        <Button
          small
          title="Save changes"
          icon="checkmark"
          loading={saving}
          onPress={() => void save()}
          style={grown}
        />
        <Button
          small
          title="Delete absence"
          icon="trash-outline"
          variant="danger"
          disabled={saving}
          onPress={() => void remove()}
          style={grown}
        />
      </Row>
      {sheet}
    </View>
  );
}

// Each as wide as its words ask: in equal halves "Delete absence" would touch its edges on a small phone.
const grown = { flexGrow: 1, paddingHorizontal: space[2] };

/**
 * Describes the absence for the confirm card, with "Not sure" in place of an end that is missing.
 */
function deleteCard(
  { user_id, away_start, away_end }: AbsenceRange,
  member: GroupMemberRecord | undefined,
  isViewer: boolean,
): ConfirmCard {
  return {
    kind: 'line',
    title: isViewer ? 'You' : member?.short_name || 'Housemate',
    caption: away_end
      ? `${prettyDate(away_start)} – ${prettyDate(away_end)}`
      : `From ${prettyDate(away_start)} · Not sure`,
    person: { id: user_id, name: member?.full_name || '?', imageUrl: memberPhoto(member) },
  };
}
