/*
 * The inbox as a tab: a band with the heading, the shared list parts on a rounded sheet, and a
 * menu for starting a chat. The list's state and actions come from `useInbox`, while the menu's
 * options are fixed and only navigate. "Mark all read" stands in the list's heading here, switched
 * on by `markAll`.
 */
import { router } from 'expo-router';
import { ScrollView, View } from 'react-native';
import { CHAT_COPY, CHAT_KINDS } from '@/feedback';
import { onBandOf, useSectionBand } from '@/shell/tabs/section-band';
import { SectionPage, SHEET_BLEED, TopZone } from '@/shell/tabs/section-page';
import { BOTTOM_INSET, colors, PAGE_PAD, radius, space, Text } from '@/ui';
import { GooeyPlusMenu } from '@/ui/controls/plus-menu';
import { Icon } from '@/ui/icons/icon';
import { AppRefreshControl } from '@/ui/states';
import { InboxChips, InboxRows, InboxTop } from './inbox-parts';
import { useInbox } from './use-inbox';

const BAND = onBandOf('talk');
const TOP_HEIGHT = 112;

/**
 * Built once at module level, so the menu gets the same array on each render.
 */
const CHATS = CHAT_KINDS.map((kind) => ({
  key: kind,
  label: CHAT_COPY[kind].title,
  icon: (color: string, size: number) => <Icon name={CHAT_COPY[kind].icon} color={color} size={size} />,
  // The kind goes into the query unencoded, so it must not hold characters such as & or #.
  onPress: () => router.push(`/chat/new?kind=${kind}`),
}));

/** The Inbox tab: what has happened, and the way to the support team. */
export function Talk() {
  const model = useInbox();
  // May be missing, and then the menu gets no `veil`.
  const band = useSectionBand();
  // The chips are the third child here, after the top zone and the sheet's top, hence sticky index
  // 2; without chips there must be none, or the rows would stick. The last child grows so that the
  // sheet fills a short page. Its padding includes `SHEET_BLEED` and its margin takes the same
  // amount away, so the background reaches further down while only `BOTTOM_INSET` is added to the
  // scroll length.
  return (
    <SectionPage routeName="talk">
      <ScrollView
        showsVerticalScrollIndicator={false}
        stickyHeaderIndices={model.showChips ? [2] : undefined}
        contentContainerStyle={{ flexGrow: 1 }}
        refreshControl={
          <AppRefreshControl
            refreshing={model.refreshing}
            onRefresh={() => void model.pullToRefresh()}
            tintColor={BAND.muted}
          />
        }
      >
        <TopZone style={{ height: TOP_HEIGHT, alignItems: 'center', paddingHorizontal: PAGE_PAD }}>
          <Text variant="title2" role="heading" color={BAND.text} numberOfLines={1}>
            Inbox
          </Text>
          <Text variant="caption" color={BAND.muted} style={{ textAlign: 'center' }}>
            Your notifications and communications with us, all in one place.
          </Text>
        </TopZone>
        <View
          style={{
            paddingTop: space[3],
            borderTopLeftRadius: radius.lg,
            borderTopRightRadius: radius.lg,
            backgroundColor: colors.bg,
          }}
        >
          <InboxTop model={model} markAll />
        </View>
        {model.showChips ? <InboxChips model={model} /> : null}
        <View
          style={{
            flexGrow: 1,
            paddingBottom: BOTTOM_INSET + SHEET_BLEED,
            marginBottom: -SHEET_BLEED,
            backgroundColor: colors.bg,
          }}
        >
          <InboxRows model={model} />
        </View>
      </ScrollView>
      <GooeyPlusMenu
        label="Chat with us"
        veil={band?.veil}
        options={CHATS}
        glyph={(color, size) => <Icon name="chatbubbles-outline" color={color} size={size} />}
      />
    </SectionPage>
  );
}
