/*
 * Shows the feedback screen, or a notice in its place while the service is not enabled.
 * FeedbackService holds the fonts, the chosen tab and the state of the earlier requests, and lays
 * out header, tabs, one scrolling area and footer. The requests are kept here and not in Mine
 * because the refresh control, which sits outside Mine, needs the same state. The list therefore
 * also outlasts a change of tab.
 */
import { useRef, useState } from 'react';
import { type ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { rilvaEnabled } from '@/core/feedback-service/client';
import { goBackOr } from '@/shell/navigation/leave';
import { colors, EmptyState, PAGE_PAD, SHEET_HEADER_TOP, SheetHeader, SheetScroll } from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { AppRefreshControl } from '@/ui/states';
import { Mine, useMyRequests } from './mine';
import { N, NText, type RilvaFonts, RilvaMark, RilvaTag, rilvaType, useRilvaFonts } from './rilva-kit';
import { SendForm } from './send-form';

/**
 * The order is the order on screen. `as const` keeps the keys literal, so Tab is 'send' | 'mine'.
 * FeedbackService draws Mine for every key but 'send', so a new entry needs a branch there.
 */
const TABS = [
  { key: 'send', label: 'Send' },
  { key: 'mine', label: 'My requests' },
] as const;
type Tab = (typeof TABS)[number]['key'];

const close = () => goBackOr('/');

/** Reports to the maker, and what became of earlier ones. */
export function SendFeedback() {
  // Choosing between two components keeps the hooks of FeedbackService from running when the
  // service is off, so neither fonts nor requests are loaded then.
  return rilvaEnabled() ? <FeedbackService /> : <NotOpen />;
}

/**
 * Drawn with the app's own colours and header, not with those of the feedback service.
 */
function NotOpen() {
  return (
    <View style={{ flex: 1, padding: PAGE_PAD, paddingTop: SHEET_HEADER_TOP, backgroundColor: colors.bg }}>
      <SheetHeader title="Feedback" onClose={close} />
      <EmptyState title="Not open yet" hint="Use Chat with us in Settings → Contact us for now." />
    </View>
  );
}

function FeedbackService() {
  const fonts = useRilvaFonts();
  const [tab, setTab] = useState<Tab>('send');
  // False while the form is shown, so nothing is fetched then. Choosing the other tab turns it
  // true and starts a load; on a later return the earlier list stays visible until the new answer
  // arrives.
  const mine = useMyRequests(tab === 'mine');
  const scroller = useRef<ScrollView>(null);
  // Both panes share one scroller, so without the jump to the top the next pane would open at the
  // offset of the last one. The button on the receipt comes through here as well.
  const show = (next: Tab) => {
    setTab(next);
    scroller.current?.scrollTo({ y: 0, animated: false });
  };
  return (
    <View style={{ flex: 1, paddingTop: SHEET_HEADER_TOP, backgroundColor: N.bg }}>
      <Header fonts={fonts} />
      <Tabs chosen={tab} onChoose={show} fonts={fonts} />
      <SheetScroll
        ref={scroller}
        refreshControl={
          <AppRefreshControl
            enabled={tab === 'mine'}
            refreshing={mine.refreshing}
            onRefresh={mine.refresh}
            colors={[N.accent]}
            tintColor={N.accent}
          />
        }
      >
        {tab === 'send' ? (
          <SendForm fonts={fonts} onSeeMine={() => show('mine')} />
        ) : (
          <Mine mine={mine} fonts={fonts} />
        )}
      </SheetScroll>
      <Footer fonts={fonts} />
    </View>
  );
}

function Header({ fonts }: { fonts: RilvaFonts }) {
  // The middle column takes all the free width, which pushes the close button to the right edge.
  return (
    <View
      style={{
        flexDirection: 'row',
        alignItems: 'center',
        gap: 12,
        paddingHorizontal: 20,
        paddingBottom: 16,
        borderBottomWidth: 1,
        borderBottomColor: N.line,
      }}
    >
      <RilvaMark width={30} />
      <View style={{ flex: 1, gap: 2 }}>
        <NText
          accessibilityRole="header"
          style={[rilvaType(fonts).medium, { fontSize: 16, letterSpacing: -0.48 }]}
        >
          Send feedback
        </NText>
        <RilvaTag text="Goes straight to the team" fonts={fonts} />
      </View>
      <Press
        label="Close"
        onPress={close}
        reach={6}
        style={{ width: 32, height: 32, alignItems: 'center', justifyContent: 'center' }}
        pressedStyle={{ backgroundColor: N.fill }}
      >
        <Icon name="close" size={18} color={N.muted} />
      </Press>
    </View>
  );
}

type TabsProps = { chosen: Tab; onChoose: (tab: Tab) => void; fonts: RilvaFonts };

function Tabs({ chosen, onChoose, fonts }: TabsProps) {
  // Renamed because `label` is the text of each tab in the loop below.
  const { label: type } = rilvaType(fonts);
  // A tab that is not chosen keeps a transparent border of the same width, so its text does not
  // shift when it is chosen.
  return (
    <View
      accessibilityRole="tablist"
      style={{ flexDirection: 'row', borderBottomWidth: 1, borderBottomColor: N.line }}
    >
      {TABS.map(({ key, label }) => (
        <Press
          key={key}
          role="tab"
          selected={key === chosen}
          label={label}
          onPress={() => onChoose(key)}
          reach={2}
          style={{
            flex: 1,
            minHeight: 40,
            alignItems: 'center',
            justifyContent: 'center',
            borderBottomWidth: 2,
            borderBottomColor: key === chosen ? N.accent : 'transparent',
          }}
        >
          <NText
            style={[type, { fontSize: 12, letterSpacing: 0.48, color: key === chosen ? N.fg : N.muted }]}
          >
            {label}
          </NText>
        </Press>
      ))}
    </View>
  );
}

function Footer({ fonts }: { fonts: RilvaFonts }) {
  // The inset is added to the padding, not put in its place: with an inset of 34 the padding is
  // 44. The text stays above the system's gesture area while the footer still reaches the edge of
  // the screen.
  const { bottom } = useSafeAreaInsets();
  return (
    <View
      style={{
        flexDirection: 'row',
        alignItems: 'center',
        justifyContent: 'center',
        gap: 8,
        paddingTop: 10,
        paddingBottom: 10 + bottom,
        borderTopWidth: 1,
        borderTopColor: N.line,
      }}
    >
      <RilvaMark width={14} />
      <NText style={[rilvaType(fonts).label, { fontSize: 10, letterSpacing: 0.6 }]}>Powered by Rilva</NText>
    </View>
  );
}
