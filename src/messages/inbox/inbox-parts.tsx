/*
 * Draws the inbox in three parts from one `InboxModel`: the top with its summary and notices, the
 * chips, and the rows with their "Show more" button. The parts keep no state of their own; they
 * read the model and call back into it, and its next render shows the result. Each part sets its
 * own side padding, so a screen can stack them directly.
 */
import { ScrollView, View } from 'react-native';
import Animated from 'react-native-reanimated';
import {
  Chip,
  colors,
  control,
  EmptyState,
  Ghost,
  iconSize,
  OfflineNotice,
  PAGE_PAD,
  SectionTitle,
  space,
  Text,
} from '@/ui';
import { FadeIn } from '@/ui/base/fade-in';
import { glide } from '@/ui/base/glide';
import { reduceMotion } from '@/ui/base/motion';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { SkeletonInbox } from '@/ui/skeletons';
import { SOFT_TITLE } from '@/ui/states/empty-state';
import { INBOX_ALL_ICON, inboxSummary } from './inbox-groups';
import { InboxRow } from './inbox-row';
import type { InboxModel } from './use-inbox';

const ROW_DELAY_MS = 40;
/**
 * The delay grows by 40 ms a row and stops at index 8, so that row and those after it wait 320 ms.
 * Without the cap, the far end of a long list would stay blank for long.
 */
const LAST_DELAYED = 8;

/** How much is new, and what went wrong; with `markAll` also the list's heading. */
export function InboxTop({ model, markAll = false }: { model: InboxModel; markAll?: boolean }) {
  // `loaded` and `error` may both be set, and then the notice stands below the summary while the
  // rows stay. The skeleton needs both to be unset, and "Nothing yet" needs a finished load, so a
  // list that is still on its way doesn't pass for an empty one.
  const { loaded, error, items, fresh, clearing } = model;
  return (
    <View style={{ paddingHorizontal: PAGE_PAD }}>
      {loaded && <Summary total={items.length} unread={fresh.length} />}
      {error && (
        <OfflineNotice
          error={error}
          onRetry={model.refresh}
          style={{ marginTop: loaded ? 0 : space[4], marginBottom: space[4] }}
        />
      )}
      {!loaded && !error && <SkeletonInbox heading={markAll} />}
      {loaded && items.length === 0 && <EmptyState ghost="rows" badge="0" title="Nothing yet" />}
      {items.length > 0 && markAll && (
        <SectionTitle
          action={
            fresh.length > 0 && !clearing
              ? { label: 'Mark all read', onPress: () => void model.clearAll() }
              : undefined
          }
        >
          Inbox
        </SectionTitle>
      )}
    </View>
  );
}

function Summary({ total, unread }: { total: number; unread: number }) {
  // An empty list gets the plain line even with nothing unread, because `InboxTop` draws an empty
  // state with a ghost of its own below. So 0 rows give "You are up to date.", 5 rows with 2
  // unread give the count, and 5 rows with none unread give the picture.
  if (total === 0 || unread > 0) {
    return (
      <Text color={colors.textMuted} style={{ textAlign: 'center', paddingVertical: space[4] }}>
        {inboxSummary(unread)}
      </Text>
    );
  }
  return (
    <View style={{ alignItems: 'center', paddingVertical: space[4] }}>
      <Ghost size="sm" badge="✓" />
      <Text variant="title3" color={SOFT_TITLE}>
        You're all caught up
      </Text>
      <Text variant="caption" color={colors.textMuted}>
        New notifications will show up here.
      </Text>
    </View>
  );
}

/** Narrows the list to one group. */
export function InboxChips({ model: { groups, active, pick } }: { model: InboxModel }) {
  // The strip needs a solid background: when it sticks to the top, the rows scroll beneath it.
  return (
    <View style={{ backgroundColor: colors.bg }}>
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        contentContainerStyle={{ gap: space[2], paddingHorizontal: PAGE_PAD, paddingVertical: space[3] }}
      >
        <Chip label="All" icon={INBOX_ALL_ICON} selected={active === null} onPress={() => pick(null)} />
        {groups.map(({ key, label, icon }) => (
          <Chip key={key} label={label} icon={icon} selected={active === key} onPress={() => pick(key)} />
        ))}
      </ScrollView>
    </View>
  );
}

/**
 * Takes the rows as the model has already filtered and cut them, and offers "Show more" as long as
 * some remain. The button glides to its new place when rows are added above it, unless motion is
 * to be reduced.
 */
export function InboxRows({ model }: { model: InboxModel }) {
  return (
    <View style={{ paddingHorizontal: PAGE_PAD }}>
      {model.visible.map((row, index) => (
        // A chat's row has another id once it is read, and would lose the focus.
        <FadeIn
          key={row.kind.startsWith('chat-') ? row.path : row.id}
          delay={Math.min(index, LAST_DELAYED) * ROW_DELAY_MS}
        >
          <InboxRow item={row} {...model.personFor(row)} onPress={() => model.open(row)} />
        </FadeIn>
      ))}
      {model.remaining > 0 && (
        <Animated.View layout={reduceMotion() ? undefined : glide} style={{ alignSelf: 'center' }}>
          <Press
            label="Show more"
            onPress={model.showMore}
            style={{
              flexDirection: 'row',
              alignItems: 'center',
              gap: space[1],
              minHeight: control.target,
              paddingHorizontal: space[4],
            }}
          >
            <Text variant="caption" color={colors.textMuted}>
              Show more
            </Text>
            <Icon name="chevron-down" size={iconSize.sm} color={colors.textFaint} />
          </Press>
        </Animated.View>
      )}
    </View>
  );
}
