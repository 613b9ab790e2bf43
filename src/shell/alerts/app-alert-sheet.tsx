/*
 * Shows one alert from the store as a sheet and finishes it when it is answered or left. Three
 * ways lead out: a button press, an unanswered leave, and the store moving on to another alert by
 * itself. `handled` is the state they share: whichever comes first sets it or finds it unset, and
 * the others then do nothing. The store is told at once, while button callbacks wait until the
 * sheet has had time to close. Plain alerts get a header with a title; the other kinds get a
 * drawing and may fold away technical details.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { type AlertButton, View } from 'react-native';
import { SHEET_WORDS } from '@/platform/page-focus';
import { goBackOr } from '@/shell/navigation/leave';
import { Button, colors, Ghost, PAGE_PAD, SHEET_HEADER_TOP, SheetHeader, space, Text } from '@/ui';
import type { ButtonVariant } from '@/ui/controls/button';
import { Press } from '@/ui/controls/press';
import { useToastsAbove } from '@/ui/toasts';
import { type AppAlert, finishAppAlert, getAppAlert, subscribeAppAlert } from './alert-store';

/** A pressed button's step waits for the sheet to close. */
const CLOSE_MS = 260;

/** The alert screen: shows the alert it was opened for, also on its way out. The next one opens a fresh sheet. */
export function AppAlertSheet() {
  // Read once, when the screen mounts. Finishing the alert moves the store on to the next one, and
  // reading it live would swap the words while this sheet is still closing.
  const [alert] = useState(getAppAlert);
  // A ref, since a second press can come before the next render and the cleanup below needs the
  // value as it is then.
  const handled = useRef(false);
  const toastsAbove = useToastsAbove();

  useEffect(() => {
    // Opened by a link or a reload, there is nothing to tell.
    if (!alert) goBackOr('/');
    else {
      const unsubscribe = subscribeAppAlert((current) => {
        if (current?.id === alert.id || handled.current) return;
        // Its user has signed out.
        handled.current = true;
        goBackOr('/');
      });
      return () => {
        // Comes before `finishAppAlert`, so that the listener above can't hear of that change and
        // go back a second time.
        unsubscribe();
        if (handled.current) return;
        // Reached when no button was pressed: by a swipe, or by the header's close, which only
        // goes back. `true` marks the alert as dismissed. A plain alert gets no more than that,
        // its buttons stay unpressed.
        finishAppAlert(alert.id, undefined, true);
        // Swiped away, it is answered like by its last button.
        if (alert.kind !== 'plain') setTimeout(() => alert.buttons.at(-1)?.onPress?.(), CLOSE_MS);
      };
    }
  }, [alert]);

  if (!alert) return <View style={{ height: 0 }} />;

  const press = (button: AlertButton) => {
    if (handled.current) return;
    // Set before the alert is finished, because the listener would otherwise see a changed alert
    // and go back as well.
    handled.current = true;
    finishAppAlert(alert.id);
    goBackOr('/');
    setTimeout(() => button.onPress?.(), CLOSE_MS);
  };
  const plain = alert.kind === 'plain';
  return (
    <View
      onLayout={toastsAbove}
      style={{
        paddingTop: plain ? SHEET_HEADER_TOP : space[7],
        paddingHorizontal: PAGE_PAD,
        paddingBottom: PAGE_PAD,
        backgroundColor: colors.bg,
      }}
    >
      {plain ? <PlainWords alert={alert} /> : <SketchedWords key={alert.id} alert={alert} />}
      <View style={{ gap: space[1] }}>
        {alert.buttons.map((button, i) => (
          <Button
            // biome-ignore lint/suspicious/noArrayIndexKey: an alert's buttons never change
            key={i}
            title={button.text ?? 'OK'}
            variant={looks(alert, button)}
            onPress={() => press(button)}
          />
        ))}
      </View>
    </View>
  );
}

/**
 * Style decides first: destructive is danger and cancel is ghost in any kind of alert. Of the
 * rest, a plain alert makes each one primary, the other kinds just the first that isn't cancel.
 * Buttons A, B and a cancel give primary, primary, ghost when plain, and primary, ghost, ghost
 * otherwise. With a destructive button first, a sketched alert has no primary at all. `button`
 * must be the object from `alert.buttons`, as it is compared by identity.
 */
function looks(alert: AppAlert, button: AlertButton): ButtonVariant {
  if (button.style === 'destructive') return 'danger';
  if (button.style === 'cancel') return 'ghost';
  const first = alert.buttons.find(({ style }) => style !== 'cancel');
  return alert.kind === 'plain' || button === first ? 'primary' : 'ghost';
}

function PlainWords({ alert }: { alert: AppAlert }) {
  return (
    <>
      <SheetHeader title={alert.title} onClose={() => goBackOr('/')} />
      {alert.message && (
        <Text
          id={SHEET_WORDS}
          color={colors.textMuted}
          style={{
            marginTop: space[1],
            marginBottom: space[5],
            marginHorizontal: space[2],
            textAlign: 'center',
          }}
        >
          {alert.message}
        </Text>
      )}
    </>
  );
}

function SketchedWords({ alert }: { alert: Exclude<AppAlert, { kind: 'plain' }> }) {
  // The permission kind is ruled out first, which narrows the type to the kinds that carry
  // `details`.
  const details = alert.kind === 'permission' ? undefined : alert.details;
  return (
    <View
      style={{
        alignItems: 'center',
        marginTop: space[2],
        marginBottom: space[5],
        marginHorizontal: space[2],
      }}
    >
      <Sketch alert={alert} />
      <Text variant="title3" accessibilityRole="header" style={{ textAlign: 'center' }}>
        {alert.title}
      </Text>
      {alert.message && (
        <Text id={SHEET_WORDS} color={colors.textMuted} style={{ marginTop: space[2], textAlign: 'center' }}>
          {alert.message}
        </Text>
      )}
      {details && <Details>{details}</Details>}
    </View>
  );
}

function Sketch({ alert }: { alert: Exclude<AppAlert, { kind: 'plain' }> }) {
  if (alert.kind === 'permission') {
    return <Ghost kind="settings" icon={alert.access === 'camera' ? 'camera-outline' : 'image-outline'} />;
  }
  return (
    <Ghost kind={alert.ghost} badge={alert.kind === 'problem' ? '!' : 'i'}>
      {alert.kind === 'headsUp' && alert.content}
    </Ghost>
  );
}

/**
 * Opens one way: once shown, the words stay until the component unmounts, and they can be selected
 * for copying.
 */
function Details({ children }: { children: ReactNode }) {
  const [shown, setShown] = useState(false);
  if (shown) {
    return (
      <Text
        variant="caption"
        color={colors.textFaint}
        selectable
        style={{ marginTop: space[3], textAlign: 'center' }}
      >
        {children}
      </Text>
    );
  }
  return (
    <Press label="Show details" reach={8} onPress={() => setShown(true)} style={{ marginTop: space[3] }}>
      <Text variant="captionMedium" color={colors.textMuted}>
        Show details
      </Text>
    </Press>
  );
}
