import { type ReactNode, useState } from 'react';
import { ScrollView } from 'react-native';
import { useFocusData } from '@/core/data/use-focus-data';
import { isAdminOf, memberOf } from '@/core/groups/find-member';
import { useWhoIsHereNow } from '@/core/groups/use-group';
import type { GroupRecord } from '@/core/records';
import { useActiveMembers } from '@/core/session/session-provider';
import { todayStr } from '@/money/dates';
import { HousePage } from '@/shell/fallback/house-page';
import {
  BOTTOM_INSET,
  Button,
  Card,
  colors,
  control,
  iconSize,
  OfflineNotice,
  PAGE_PAD,
  space,
  Text,
} from '@/ui';
import { useIncrementalCount } from '@/ui/base/use-incremental-count';
import { Press } from '@/ui/controls/press';
import { APP_ICONS } from '@/ui/icons/app-icons';
import { Icon } from '@/ui/icons/icon';
import { SkeletonRows } from '@/ui/skeletons';
import { type AbsenceRecord, type AwayLog, fetchAwayLog, settledPartOf } from './absence-data';
import { AbsenceFields } from './absence-fields';
import { AwayRow } from './away-row';
import { type AwayDays, earliestStart, endError, logTitle } from './away-words';
import { goToAbsence, useAwaySteps } from './use-away-steps';
import { useResplitOffer } from './use-resplit-offer';

/** Years of absences come in steps. */
const ROWS_AT_ONCE = 20;
const NO_LOG: AwayLog = { absences: [], lockedThrough: null };

/** Where members log time away from home, and see who was away when. */
export function Presence() {
  useWhoIsHereNow();
  return (
    <HousePage title="Away from home" fallback="/house">
      {(house, userId) => <HousePresence house={house} viewerId={userId} />}
    </HousePage>
  );
}

function HousePresence({ house, viewerId }: { house: GroupRecord; viewerId: string }) {
  const members = useActiveMembers();
  const today = todayStr();
  const loader = useFocusData(() => fetchAwayLog(house.id), [house.id]);
  const log = loader.data ?? NO_LOG;
  const { offer, sheet } = useResplitOffer({
    houseId: house.id,
    currency: house.currency,
    viewerId,
    members,
    today,
  });
  const steps = useAwaySteps({
    houseId: house.id,
    viewerId,
    members,
    today,
    log,
    reload: loader.refresh,
    offer,
  });
  const [formNumber, setFormNumber] = useState(0);
  const [expanded, setExpanded] = useState(true);
  const isAdmin = isAdminOf(members, viewerId);

  const row = (absence: AbsenceRecord, place: number) => {
    const settled = settledPartOf(absence, log.lockedThrough) === 'all';
    const isViewer = absence.user_id === viewerId;
    return (
      <AwayRow
        key={absence.id}
        absence={absence}
        member={memberOf(members, absence.user_id)}
        isViewer={isViewer}
        settled={settled}
        canEdit={(isViewer || isAdmin) && !settled}
        today={today}
        first={place === 0}
        ending={steps.endingId === absence.id}
        onOpen={goToAbsence}
        onBack={(open) => void steps.comeBack(open)}
      />
    );
  };

  return (
    <ScrollView
      keyboardShouldPersistTaps="handled"
      contentContainerStyle={{ padding: PAGE_PAD, paddingBottom: BOTTOM_INSET }}
    >
      <LogForm
        key={formNumber}
        members={members}
        viewerId={viewerId}
        isAdmin={isAdmin}
        logging={steps.logging}
        onLog={(range) => void steps.add(range, () => setFormNumber((number) => number + 1))}
      />
      <HistoryHeader expanded={expanded} onToggle={() => setExpanded(!expanded)} />
      {loader.loading ? (
        <Card style={rowsCard}>
          <SkeletonRows count={3} avatar={36} amount grouped />
        </Card>
      ) : loader.data === null ? (
        <OfflineNotice error={loader.error} onRetry={loader.refresh} />
      ) : (
        <History absences={log.absences} expanded={expanded}>
          {row}
        </History>
      )}
      {sheet}
    </ScrollView>
  );
}

type FieldsProps = Parameters<typeof AbsenceFields>[0];
type LogFormProps = Pick<FieldsProps, 'members' | 'viewerId' | 'isAdmin'> & {
  logging: boolean;
  onLog: (range: { user_id: string; away_start: string; away_end: string | null }) => void;
};

function LogForm({ members, viewerId, isAdmin, logging, onLog }: LogFormProps) {
  const [chosenId, setPersonId] = useState(viewerId);
  // While the page is open they may leave, their spot be claimed, or the viewer run the house no longer.
  const isChoice = isAdmin && members.some(({ user_id }) => user_id === chosenId);
  const personId = isChoice ? chosenId : viewerId;
  const today = todayStr();
  // Until a day is chosen the form follows the calendar: the page may stay open for days.
  const [chosenDays, setDays] = useState<AwayDays | null>(null);
  const days = chosenDays ?? { away_start: today, away_end: today };
  const choose = (chosen: Partial<AwayDays>) => setDays((current) => ({ ...(current ?? days), ...chosen }));
  const range = { user_id: personId, ...days };
  const untilError = endError(range);
  return (
    <>
      <Card pad="compact">
        <AbsenceFields
          members={members}
          viewerId={viewerId}
          isAdmin={isAdmin}
          personId={personId}
          onPerson={setPersonId}
          awayStart={days.away_start}
          awayEnd={days.away_end}
          onStart={(away_start) => choose({ away_start })}
          onEnd={(away_end) => choose({ away_end })}
          minimumDate={earliestStart(memberOf(members, personId))}
          untilError={untilError}
        />
      </Card>
      <Button
        title={logTitle(range)}
        icon={APP_ICONS.travel}
        loading={logging}
        onPress={() => untilError || onLog(range)}
      />
    </>
  );
}

function HistoryHeader({ expanded, onToggle }: { expanded: boolean; onToggle: () => void }) {
  return (
    <Press
      label="History"
      aria-expanded={expanded}
      onPress={onToggle}
      style={{
        minHeight: control.target,
        marginTop: space[5],
        marginBottom: space[2],
        flexDirection: 'row',
        alignItems: 'center',
        justifyContent: 'space-between',
      }}
      pressedStyle={{ opacity: 0.6 }}
    >
      <Text variant="title3">History</Text>
      <Icon name={expanded ? 'chevron-up' : 'chevron-down'} size={iconSize.md} color={colors.textMuted} />
    </Press>
  );
}

type HistoryProps = {
  absences: readonly AbsenceRecord[];
  expanded: boolean;
  children: (absence: AbsenceRecord, place: number) => ReactNode;
};

/** Whoever is still away comes first, and stays when the rest is folded in. */
function History({ absences, expanded, children }: HistoryProps) {
  const count = useIncrementalCount(absences.length, ROWS_AT_ONCE);
  if (!absences.length) {
    return (
      <Card>
        <Text color={colors.textMuted}>Everyone’s been home</Text>
      </Card>
    );
  }
  const open = absences.filter(({ away_end }) => away_end === null);
  const shown = expanded ? [...open, ...absences.filter(({ away_end }) => away_end !== null)] : open;
  return shown.length > 0 && <Card style={rowsCard}>{shown.slice(0, count).map(children)}</Card>;
}

const rowsCard = { padding: 0 };
