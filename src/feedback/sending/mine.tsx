/*
 * Loads the reports that were sent under this phone's reporter id and draws them as one bordered
 * list. The hook holds the list, the error and the refreshing flag, while Mine only draws what it
 * is handed, so a parent can share the same state with its pull-to-refresh control. Gaining focus,
 * a change of `shown` and a call of refresh all lead to the same load function.
 */
import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { View } from 'react-native';
import { type EarlierReport, fetchMyRequests } from '@/core/feedback-service/client';
import { statusLabel, typeLabel } from '@/core/feedback-service/labels';
import { getReporterId } from '@/core/feedback-service/reporter-id';
import { plural } from '@/money/text';
import { plainStore } from '@/platform/plain-store';
import { randomBytes } from '@/platform/random';
import { Problem, QuietButton } from './parts';
import { N, NText, type RilvaFonts, rilvaType } from './rilva-kit';
import { ageLabel, problemText } from './sending-rules';

type MineProps = { mine: ReturnType<typeof useMyRequests>; fonts: RilvaFonts };

/** What became of the reports that were sent from this phone. */
export function Mine({ mine: { requests, error, refresh }, fonts }: MineProps) {
  return (
    <View style={{ padding: 20, paddingTop: 28, gap: 16 }}>
      {error && !requests?.length ? (
        <>
          <Problem text={error} fonts={fonts} />
          <QuietButton title="Try again" onPress={refresh} fonts={fonts} />
        </>
      ) : requests?.length ? (
        <View style={{ borderWidth: 1, borderColor: N.line }}>
          {requests.map((request, position) => (
            <Request key={request.id} request={request} first={position === 0} fonts={fonts} />
          ))}
        </View>
      ) : (
        <NText style={[rilvaType(fonts).body, { textAlign: 'center', color: N.muted }]}>
          {requests ? 'Nothing sent from this phone yet.' : 'Loading…'}
        </NText>
      )}
    </View>
  );
}

/** They are loaded only while they are looked at. */
export function useMyRequests(shown: boolean) {
  // Null means that no answer has come yet, an empty array that there is nothing to show. Mine
  // turns the first into "Loading…" and the second into "Nothing sent from this phone yet."
  const [requests, setRequests] = useState<EarlierReport[] | null>(null);
  const [error, setError] = useState<string | null>(null);
  const [refreshing, setRefreshing] = useState(false);
  // Failures end here as a text. They leave the earlier list alone, and Mine shows the error only
  // when it has no rows to draw. The empty dependency list keeps this function the same between
  // renders, so it does not set off the focus effect again.
  const load = useCallback(async () => {
    try {
      setRequests(await fetchMyRequests(await getReporterId(plainStore, randomBytes)));
      setError(null);
    } catch (failure) {
      setError(problemText(failure));
    }
  }, []);
  // The effect runs again whenever its callback changes, so the callback is memoized. Without
  // that, each state change in load would start another load.
  useFocusEffect(
    useCallback(() => {
      if (shown) void load();
    }, [load, shown]),
  );
  // Only this path sets the flag, so a load on focus shows no spinner. Since load catches a failed
  // request itself, the flag is taken back after a failure too.
  const refresh = async () => {
    setRefreshing(true);
    await load();
    setRefreshing(false);
  };
  return { requests, error, refreshing, refresh };
}

/**
 * A status without an entry here, such as wont_build, is drawn in N.soft.
 */
const STATUS_COLORS: Readonly<Record<string, string>> = {
  planned: N.accent,
  in_progress: N.accent,
  shipped: N.ok,
};

type RequestProps = { request: EarlierReport; first: boolean; fonts: RilvaFonts };

function Request({ request, first, fonts }: RequestProps) {
  const type = rilvaType(fonts);
  const { number, images = 0, reply, status } = request;
  // Absent facts are falsy and get filtered out before joining, so no stray separators remain.
  // Number 3, two images and no age give "#3 · Feedback · 2 screenshots".
  const facts = [
    number && `#${number}`,
    typeLabel(request.type),
    ageLabel(request.created_at),
    images > 0 && plural(images, 'screenshot'),
  ];
  const meta = [type.label, { lineHeight: 15, letterSpacing: 0.33 }];
  const small = [type.body, { fontSize: 12, lineHeight: 16, color: N.muted }];
  return (
    <View style={{ gap: 8, padding: 12, borderTopWidth: first ? 0 : 1, borderTopColor: N.line }}>
      <View style={{ flexDirection: 'row', justifyContent: 'space-between', gap: 12 }}>
        <NText style={[meta, { flexShrink: 1 }]}>{facts.filter(Boolean).join(' · ')}</NText>
        <NText style={[meta, { color: STATUS_COLORS[status] ?? N.soft }]}>{statusLabel(status)}</NText>
      </View>
      <NText numberOfLines={3} style={type.body}>
        {request.message}
      </NText>
      {request.merged && <NText style={small}>Others asked for this too.</NText>}
      {request.updates_by_email && <NText style={small}>You’ll get an email when this changes.</NText>}
      {reply && (
        <View
          accessible
          accessibilityLabel={`Our reply: ${reply}`}
          style={{ padding: 10, borderLeftWidth: 2, borderLeftColor: N.accent, backgroundColor: N.fill }}
        >
          <NText style={[type.body, { fontSize: 13, lineHeight: 18 }]}>{reply}</NText>
        </View>
      )}
    </View>
  );
}
