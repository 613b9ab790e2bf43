import { router, useLocalSearchParams } from 'expo-router';
import { useCallback, useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isPlaceholder } from '@/core/groups/members';
import { type LoadedGroup, myRole, useGroup } from '@/core/groups/use-group';
import { isRefusal } from '@/core/problems';
import type { GroupMemberRecord, GroupRecord } from '@/core/records';
import { useSession } from '@/core/session/session-provider';
import { todayStr } from '@/money/dates';
import { showProblem } from '@/shell/alerts';
import { GroupToCome } from '@/shell/fallback/group-to-come';
import { useLeave } from '@/shell/navigation/leave';
import {
  colors,
  control,
  Group,
  Input,
  iconSize,
  ListRow,
  PAGE_PAD,
  Row,
  radius,
  SHEET_HEADER_TOP,
  SheetHead,
  SheetHeader,
  SheetScroll,
  space,
  Text,
  Toggle,
} from '@/ui';
import { useSteady } from '@/ui/base/use-steady';
import { Press } from '@/ui/controls/press';
import { TRIP_COVER_ART, tripCoverKey } from '@/ui/icons/cover-art';
import { Icon, type IconName } from '@/ui/icons/icon';
import { TripCover } from '@/ui/icons/trip-cover';
import { afterClosing } from '../after-closing';
import { reopenTripNow } from '../model/trip-data';
import { isOrganiser, reopenPlan, TRIP_COVERS, tripErrorMessage, tripPhase } from '../model/trip-rules';
import { avatarOf, memberName } from '../people';
import { ChangeMode } from './change-mode';
import { CurrencySelect } from './currency-select';
import { TripDates } from './trip-dates';
import { formOf, saveTrip, type TripSettingsForm, useExpenseCount } from './use-trip-form';
import { useTripSteps } from './use-trip-steps';

const TEXT_MAX = 80;

/** Everything about a trip that can be changed, and the ways out of it. */
export function TripSettings() {
  const { group: tripId } = useLocalSearchParams<{ group?: string }>();
  const loaded = useGroup(tripId);
  const { group: trip } = loaded;
  const { bottom } = useSafeAreaInsets();
  return (
    <SheetScroll
      showsVerticalScrollIndicator={false}
      style={{ flex: 1, backgroundColor: colors.bg }}
      contentContainerStyle={{ paddingHorizontal: PAGE_PAD, paddingBottom: bottom + space[4] }}
    >
      {trip?.type === 'trip' ? (
        <Settings key={trip.id} {...loaded} trip={trip} />
      ) : (
        <GroupToCome
          phase={trip || !tripId ? 'notFound' : loaded.phase}
          refresh={loaded.refresh}
          title="Trip settings"
          sheet
        />
      )}
    </SheetScroll>
  );
}

function Settings({ trip, active, refresh, error }: LoadedGroup & { trip: GroupRecord }) {
  const close = useLeave('/');
  const me = useSession().session?.user.id;
  const organiser = isOrganiser(trip, me);
  const count = useExpenseCount(trip);
  const catchUp = useCatchUp({ trip, error, refresh });
  const steps = useTripSteps(trip, refresh);
  const [opened] = useState(() => formOf(trip));
  const [form, setForm] = useState(opened);
  const change = (part: Partial<TripSettingsForm>) => setForm((now) => ({ ...now, ...part }));
  const [saving, setSaving] = useState(false);
  const canSave = form.name.trim() !== '' && !saving;

  // "Try again" saves the form as it is by then.
  const save = useSteady(async (): Promise<void> => {
    setSaving(true);
    try {
      await saveTrip(trip, opened, form, count === 0);
    } catch (error) {
      setSaving(false);
      showProblem({
        title: 'Couldn’t save the trip settings',
        plain: tripErrorMessage(error),
        ghost: 'trip',
        error,
        retry: () => void save(),
      });
      // Somebody has logged the first expense meanwhile, or changed who may do what.
      if (isRefusal(error)) {
        change({ currency: opened.currency });
        void refresh().catch(() => {});
      }
      return;
    }
    await refresh().catch(() => {});
    setSaving(false);
    close();
  });

  async function reopen(): Promise<void> {
    const { endDate } = reopenPlan(trip, todayStr());
    try {
      await reopenTripNow(trip);
    } catch (error) {
      showProblem({
        title: 'Couldn’t reopen the trip',
        plain: tripErrorMessage(error),
        ghost: 'trip',
        error,
        nothingChanged: true,
        retry: () => void reopen(),
      });
      return;
    }
    // The old end would end the trip again with the next save.
    if (endDate) change({ end: endDate });
    await catchUp();
  }

  return (
    <>
      <SheetHead>
        <View style={{ paddingTop: SHEET_HEADER_TOP, paddingHorizontal: PAGE_PAD }}>
          <SheetHeader
            title="Trip settings"
            onClose={close}
            right={
              <Press label="Save" busy={saving} disabled={!canSave} onPress={() => void save()} reach={12}>
                <Text variant="bodyStrong" color={canSave ? colors.text : colors.textFaint}>
                  Save
                </Text>
              </Press>
            }
          />
        </View>
      </SheetHead>
      <Input
        label="Name"
        placeholder="Trip name"
        maxLength={TEXT_MAX}
        value={form.name}
        onChangeText={(name) => change({ name })}
      />
      <Input
        label="Destination"
        placeholder="Where to"
        maxLength={TEXT_MAX}
        value={form.destination}
        onChangeText={(destination) => change({ destination })}
        containerStyle={{ marginBottom: space[6] }}
      />
      <TripDates start={form.start} end={form.end} onChange={(start, end) => change({ start, end })} />
      <CoverTiles cover={form.cover} onChange={(cover) => change({ cover })} />
      <Label text="Currency" />
      {count === 0 ? (
        <CurrencySelect
          value={form.currency}
          onChange={(currency) => change({ currency })}
          style={{ marginBottom: space[6] }}
        />
      ) : (
        <Row style={{ gap: space[2], marginBottom: space[6] }}>
          <Icon name="lock-closed-outline" size={iconSize.sm} color={colors.textMuted} />
          <Text variant="caption" color={colors.textMuted} style={{ flex: 1 }}>
            <Text variant="caption">{trip.currency}</Text> — fixed once the first expense is logged.
          </Text>
        </Row>
      )}
      <Group title="Everyone on the trip" clip={false}>
        <ListRow
          icon="person-add-outline"
          title="Members can invite"
          caption={organiser ? undefined : 'Only the organiser can change this'}
          right={
            <Toggle
              label="Members can invite"
              value={form.membersCanInvite}
              disabled={!organiser}
              onValueChange={(membersCanInvite) => change({ membersCanInvite })}
            />
          }
        />
        <Input
          label="Alert me for expenses over"
          placeholder="50.00"
          keyboardType="decimal-pad"
          editable={organiser}
          value={form.alert}
          onChangeText={(alert) => change({ alert })}
          containerStyle={{ margin: space[4] }}
        />
      </Group>
      <ChangeMode trip={trip} isAdmin={myRole({ active }, me) === 'admin'} catchUp={catchUp} />
      <Group title="Members">
        {active.map((member) =>
          memberRow(member, {
            trip,
            me,
            onRemove: organiser ? () => void steps.removeMember(member) : undefined,
          }),
        )}
      </Group>
      <Group title="The trip" footer="Nobody leaves owing or owed — settle up first.">
        <ListRow icon="exit-outline" title="Leave trip" chevron={false} onPress={() => void steps.leave()} />
        {organiser &&
          (tripPhase(trip) === 'ended' ? (
            <ListRow icon="play-outline" title="Reopen trip" chevron={false} onPress={() => void reopen()} />
          ) : (
            <ListRow
              icon="stop-circle-outline"
              title="End trip"
              caption="See the totals, then end it"
              onPress={() =>
                afterClosing(() => router.replace({ pathname: '/trip-settle', params: { group: trip.id } }))
              }
            />
          ))}
      </Group>
      {organiser && count === 0 && (
        <Group>
          <ListRow
            destructive
            icon="trash-outline"
            title="Delete this trip"
            chevron={false}
            onPress={() => void steps.remove()}
          />
        </Group>
      )}
    </>
  );
}

/** Loads the trip anew after a step that is saved, and says so when only the page could not follow. */
function useCatchUp({
  trip,
  error,
  refresh,
}: Pick<LoadedGroup, 'error' | 'refresh'> & { trip: GroupRecord }) {
  const saved = useRef(false);
  const catchUp = useCallback(async () => {
    saved.current = true;
    await refresh();
  }, [refresh]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: every new record is the answer that was waited for
  useEffect(() => {
    saved.current = false;
  }, [trip]);
  useEffect(() => {
    if (!error || !saved.current) return;
    saved.current = false;
    showProblem({
      title: 'Couldn’t update the page',
      message: 'The change is saved. Only this page is behind.',
      ghost: 'trip',
      error,
      retry: () => void catchUp(),
    });
  }, [error, catchUp]);
  return catchUp;
}

const Label = ({ text }: { text: string }) => (
  <Text variant="micro" color={colors.textMuted} style={{ marginBottom: space[2] }}>
    {text}
  </Text>
);

function CoverTiles({ cover, onChange }: { cover: string; onChange: (cover: string) => void }) {
  const chosen = tripCoverKey(cover);
  return (
    <>
      <Label text="Cover" />
      <Row style={{ flexWrap: 'wrap', gap: space[2], marginBottom: space[6] }}>
        {TRIP_COVERS.map((key) => {
          const selected = key === chosen;
          return (
            <Press
              key={key}
              label={TRIP_COVER_ART[key].name}
              selected={selected}
              onPress={() => onChange(key)}
              style={{
                width: control.target,
                height: control.target,
                alignItems: 'center',
                justifyContent: 'center',
                borderWidth: 1,
                borderRadius: radius.sm,
                borderColor: selected ? colors.tripAccent : colors.border,
                backgroundColor: selected ? colors.tripWash : colors.card,
              }}
              pressedStyle={{ opacity: 0.7 }}
            >
              <TripCover cover={key} size={iconSize.lg} color={colors.tripDeep} />
            </Press>
          );
        })}
      </Row>
    </>
  );
}

type RowContext = { trip: GroupRecord; me: string | undefined; onRemove?: () => void };

/** A plain row, so that its group can give it its place. */
function memberRow(member: GroupMemberRecord, { trip, me, onRemove }: RowContext) {
  const { user_id: userId, profile } = member;
  const title = userId === me ? 'You' : memberName(member);
  const guest = isPlaceholder(profile);
  const caption =
    userId === trip.created_by
      ? 'Organiser'
      : guest
        ? 'Not on Hovi yet'
        : profile?.username
          ? `@${profile.username}`
          : 'Member';
  const action = guest ? (
    <RowButton
      icon="ellipsis-horizontal-circle-outline"
      label={`Sort out ${title}’s spot`}
      onPress={() => router.push({ pathname: '/trip-guest', params: { group: trip.id, userId } })}
    />
  ) : (
    onRemove &&
    userId !== me && <RowButton icon="close-circle-outline" label={`Remove ${title}`} onPress={onRemove} />
  );
  return (
    <ListRow
      key={userId}
      avatar={{ ...avatarOf(member), size: 'sm' }}
      title={title}
      caption={caption}
      right={action || undefined}
    />
  );
}

const RowButton = ({ icon, label, onPress }: { icon: IconName; label: string; onPress: () => void }) => (
  <Press label={label} onPress={onPress} reach={12} pressedStyle={{ opacity: 0.5 }}>
    <Icon name={icon} size={iconSize.md} color={colors.textMuted} />
  </Press>
);
