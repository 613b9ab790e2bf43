import { type Href, router } from 'expo-router';
import { View } from 'react-native';
import { groupTileCaption } from '@/money/group-caption';
import { colors, GroupTile, SectionTitle, Sheet, SheetAction, SheetDivider, Text, TileRail } from '@/ui';
import { afterSheets } from '@/ui/sheets/sheet-tracker';
import type { GroupTogetherRow } from '../ledger/direct-ledger-data';
import type { PersonOnPage } from './person';
import type { LedgerActions } from './use-ledger-actions';

type PersonSheetProps = { visible: boolean; onClose: () => void; person: PersonOnPage };

/** Closes a sheet and goes on once it has gone: the next one would open behind it. */
export function afterSheet(close: () => void, then: () => void): void {
  close();
  afterSheets(then);
}

type LedgerMenuProps = PersonSheetProps & {
  actions: LedgerActions;
  /** Null until it is known. */
  balanceCents: number | null;
  hasMoney: boolean;
  /** Null where the page is pulled for it. */
  onRefresh: (() => void) | null;
  showRemind: boolean;
};

/** Everything that can be done with the person beside money. */
export function LedgerMenuSheet(props: LedgerMenuProps) {
  const { visible, onClose, person, actions, balanceCents, hasMoney, onRefresh, showRemind } = props;
  const { row, name, first, linked, accountId, blocked } = person;
  // A ledger that was shared has its history even when no line is left.
  const canShare = row !== null && (hasMoney || row.unlinked_at !== null);
  const owing = row !== null && Boolean(balanceCents);
  const muted = Boolean(row?.muted_at);
  const go = (action: () => void) => () => afterSheet(onClose, action);
  return (
    <Sheet visible={visible} onClose={onClose} title={name}>
      {onRefresh && (
        <>
          <SheetAction icon="refresh-outline" title="Refresh" onPress={go(onRefresh)} last />
          <SheetDivider />
        </>
      )}
      {canShare && (
        <SheetAction
          icon="share-outline"
          title="Share this ledger"
          onPress={go(actions.shareLedger)}
          last={!showRemind}
        />
      )}
      {showRemind && (
        <SheetAction
          icon="notifications-outline"
          title={`Remind ${first}`}
          subtitle="Once a day, while they owe you"
          disabled={actions.remindBusy}
          onPress={go(actions.remind)}
          last
        />
      )}
      {(canShare || showRemind) && <SheetDivider />}
      {linked && (
        <>
          <SheetAction
            icon={muted ? 'notifications-outline' : 'notifications-off-outline'}
            title={muted ? 'Unmute notifications' : 'Mute notifications'}
            subtitle={muted ? `${first}’s ledger updates are silent` : undefined}
            onPress={go(actions.toggleMute)}
            last
          />
          <SheetDivider />
          <SheetAction
            icon="link-outline"
            title="Stop sharing this ledger"
            disabled={balanceCents === null}
            onPress={go(actions.stopSharing)}
          />
        </>
      )}
      {(row || actions.hasFriendship) && (
        <SheetAction
          icon="person-remove-outline"
          tint={colors.negative}
          title="Remove friend"
          subtitle={owing ? 'Settle up first: the balance isn’t zero' : undefined}
          disabled={row !== null && balanceCents !== 0}
          onPress={go(actions.removeFriendNow)}
          last={!accountId}
        />
      )}
      {accountId && (
        <>
          <SheetAction
            icon="ban-outline"
            tint={blocked ? undefined : colors.negative}
            title={blocked ? `Unblock ${first}` : `Block ${first}`}
            onPress={go(blocked ? actions.unblock : actions.block)}
            last
          />
          <SheetDivider />
          <SheetAction
            icon="flag-outline"
            tint={colors.negative}
            title={`Report ${first}`}
            onPress={go(() => router.push({ pathname: '/report-user', params: { id: accountId } }))}
            last
          />
        </>
      )}
    </Sheet>
  );
}

/** What is known of a person beside the money. */
export function aboutLines({ profile, savedAs, row }: PersonOnPage, since: string | null): string[] {
  return [
    profile?.username ? `@${profile.username}` : null,
    savedAs ? `Saved as “${savedAs}”` : null,
    row?.note ?? null,
    since,
  ].filter((line) => line !== null);
}

type AboutSheetProps = PersonSheetProps & { since: string | null; groups: readonly GroupTogetherRow[] };

export function AboutSheet({ visible, onClose, person, since, groups }: AboutSheetProps) {
  return (
    <Sheet visible={visible} onClose={onClose} title={person.name}>
      <View style={{ alignItems: 'center' }}>
        {aboutLines(person, since).map((line) => (
          <Text key={line} color={colors.textMuted} style={{ textAlign: 'center' }}>
            {line}
          </Text>
        ))}
      </View>
      {groups.length > 0 && (
        <>
          <SectionTitle>Also together in</SectionTitle>
          <TileRail>
            {groups.map((group) => (
              <GroupTile
                key={group.id}
                icon={group.type === 'trip' ? 'airplane-outline' : 'home-outline'}
                title={group.name}
                caption={groupTileCaption(group)}
                onPress={() =>
                  afterSheet(onClose, () =>
                    router.push((group.type === 'trip' ? `/trip/${group.id}` : '/house') as Href),
                  )
                }
              />
            ))}
          </TileRail>
        </>
      )}
    </Sheet>
  );
}

type PhotoMenuProps = PersonSheetProps & {
  actions: LedgerActions;
  canAddPhoto: boolean;
  canRemovePhoto: boolean;
  /** Null without a photo. */
  onView: (() => void) | null;
};

/** For the face of somebody whom the viewer keeps by name. */
export function PhotoMenuSheet({
  visible,
  onClose,
  person,
  actions,
  canAddPhoto,
  canRemovePhoto,
  onView,
}: PhotoMenuProps) {
  const go = (action: () => void) => () => afterSheet(onClose, action);
  return (
    <Sheet visible={visible} onClose={onClose} title={person.name}>
      {onView && (
        <SheetAction
          icon="image-outline"
          title="View photo"
          onPress={go(onView)}
          last={!canAddPhoto && !canRemovePhoto}
        />
      )}
      {canAddPhoto && (
        <SheetAction
          icon="image-outline"
          title={person.row?.avatar_path ? 'Change photo' : 'Add a photo'}
          onPress={go(actions.changePhoto)}
          last={!canRemovePhoto}
        />
      )}
      {canRemovePhoto && (
        <SheetAction
          icon="trash-outline"
          tint={colors.negative}
          title="Remove photo"
          onPress={go(actions.removePhoto)}
          last
        />
      )}
    </Sheet>
  );
}
