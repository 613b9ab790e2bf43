/*
 * Renders the settings sheet of one trip. TripSettings loads the group and mounts Settings only
 * for a record of type trip; otherwise GroupToCome stands in. Settings keeps two kinds of change
 * apart: name, destination, dates, cover, currency, invites and the alert wait in a form until
 * Save, while the change mode, the members, leaving, reopening and deleting act by themselves. A
 * save that fails leaves the sheet open with the form still there.
 */
import { router, useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { type LoadedGroup, myRole, useGroup } from '@/core/groups/use-group';
import { isRefusal } from '@/core/problems';
import type { GroupRecord } from '@/core/records';
import { useSession } from '@/core/session/session-provider';
import { usualAlertCents } from '@/money/big-spend';
import { amountText } from '@/money/money';
import { showProblem } from '@/shell/alerts';
import { GroupToCome } from '@/shell/fallback/group-to-come';
import { afterClosing, useLeave } from '@/shell/navigation/leave';
import {
  colors,
  Group,
  Input,
  iconSize,
  Label,
  ListRow,
  PAGE_PAD,
  Row,
  SheetSave,
  SheetScroll,
  SheetTop,
  space,
  Text,
  Toggle,
} from '@/ui';
import { useSteady } from '@/ui/base/use-steady';
import { usePriceTyping } from '@/ui/form/use-price-typing';
import { Icon } from '@/ui/icons/icon';
import { reopenTripNow } from '../model/trip-data';
import { isOrganiser, reopenPlan, tripErrorMessage, tripPhase } from '../model/trip-rules';
import { ChangeMode } from './change-mode';
import { CoverTiles } from './cover-tiles';
import { CurrencySelect } from './currency-select';
import { memberRow } from './member-row';
import { TripDates } from './trip-dates';
import { formOf, saveTrip, type TripSettingsForm, useExpenseCount } from './trip-form';
import { useCatchUp } from './use-catch-up';
import { useTripSteps } from './use-trip-steps';

/**
 * Limits the name and destination inputs. Both are trimmed when saved, so what is stored can be
 * shorter than what was typed.
 */
const TEXT_MAX = 80;

/** Everything about a trip that can be changed, and the ways out of it. */
export function TripSettings() {
  const { group: tripId } = useLocalSearchParams<{ group?: string }>();
  const loaded = useGroup(tripId);
  const { group: trip } = loaded;
  const { bottom } = useSafeAreaInsets();
  // A group of another type is shown as not found, and so is a route without a group id, whatever
  // phase the load is in.
  const isTrip = trip?.type === 'trip';
  // Settings is keyed by the trip's id, so a different trip mounts it afresh and doesn't inherit
  // the form of the one before.
  return (
    <SheetScroll
      showsVerticalScrollIndicator={false}
      style={{ flex: 1, backgroundColor: colors.bg }}
      contentContainerStyle={{ paddingHorizontal: isTrip ? PAGE_PAD : 0, paddingBottom: bottom + space[4] }}
    >
      {isTrip ? (
        <Settings key={trip.id} {...loaded} trip={trip} />
      ) : (
        <GroupToCome
          phase={trip || !tripId ? 'notFound' : loaded.phase}
          error={loaded.error}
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
  // Null is not 0: until the count is known, the currency stays locked, the delete row stays
  // hidden and a save leaves the currency alone.
  const count = useExpenseCount(trip);
  // Serves the steps that save outside the form, ChangeMode and reopen. The form's own save calls
  // refresh directly and closes afterwards.
  const catchUp = useCatchUp({ trip, error, refresh });
  const steps = useTripSteps(trip, me ?? '', refresh);
  // The form as it was on mounting, kept through every reload, because saveTrip compares with it
  // to find what was touched here. If the name was A on opening, somebody else makes it B and only
  // the dates are edited here, the save keeps B.
  const [opened] = useState(() => formOf(trip));
  const [form, setForm] = useState(opened);
  // Merges into the latest state and not the one of this render, so changes made close together
  // all hold, also the one that reopen makes after its await.
  const change = (part: Partial<TripSettingsForm>) => setForm((now) => ({ ...now, ...part }));
  const onAlertTyped = usePriceTyping(form.alert, (alert) => change({ alert }));
  const [saving, setSaving] = useState(false);
  // A name of nothing but spaces counts as empty.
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
        // Back at the opened value, the currency counts as untouched, so a retry no longer tries
        // to change it. The other fields keep what was typed.
        change({ currency: opened.currency });
        // A new trip record also makes useExpenseCount count again, which locks the currency if
        // there are expenses by now. The catch is empty because a problem is already on the
        // screen.
        void refresh().catch(() => {});
      }
      return;
    }
    // The save has gone through by now, so a reload that fails must neither report it as failed
    // nor keep the sheet open.
    await refresh().catch(() => {});
    setSaving(false);
    close();
  });

  async function reopen(): Promise<void> {
    // The plan may bring an end date; without one the form keeps the end it has.
    const { endDate } = reopenPlan(trip);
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
    // The row for reopening gives way to "End trip" only once the reloaded record is no longer in
    // the ended phase.
    await catchUp();
  }

  // Two checks gate the page. The organiser gets the invite toggle, the alert field, removing,
  // reopening and deleting, while ChangeMode goes by the admin role from myRole. "End trip" is
  // there for everyone, as its row only closes this sheet and leads to the settling screen.
  return (
    <>
      <SheetTop
        title="Trip settings"
        onClose={close}
        right={<SheetSave enabled={canSave} busy={saving} onPress={() => void save()} />}
      />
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
      <Label text="Cover" />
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
          placeholder={amountText(usualAlertCents(form.currency))}
          keyboardType="decimal-pad"
          editable={organiser}
          value={form.alert}
          onChangeText={onAlertTyped}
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
        {tripPhase(trip) === 'ended' ? (
          organiser && (
            <ListRow icon="play-outline" title="Reopen trip" chevron={false} onPress={() => void reopen()} />
          )
        ) : (
          <ListRow
            icon="stop-circle-outline"
            title="End trip"
            caption={organiser ? 'See the totals, then end it' : 'See from when you can end it'}
            onPress={() =>
              afterClosing(() => router.replace({ pathname: '/trip-settle', params: { group: trip.id } }))
            }
          />
        )}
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
