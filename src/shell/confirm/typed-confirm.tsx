/*
 * Shows the waiting typed request, runs its step once the typed text matches, and answers the
 * caller when the screen unmounts. A success is noted in a ref and then leads back; leaving in any
 * other way finds the ref unset and answers no. A failed step keeps the screen open with its
 * message, ready for another try. While a step runs, the ways back are closed.
 */
import { router, useNavigation } from 'expo-router';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useLayer } from '@/platform/layers';
import { Button, colors, ErrorText, Input, PAGE_PAD, SheetScroll, space, Text } from '@/ui';
import { useGone } from '@/ui/base/use-gone';
import { useOneAtATime } from '@/ui/base/use-one-at-a-time';
import { resolveConfirm, typedMatches } from '@/ui/confirm';
import { AppHeader } from '@/ui/headers/app-header';
import { stepFailure } from './step-failure';
import { currentTypedRequest, settleTypedRequest, type TypedRequest } from './typed-request';

/** The screen for steps so grave that the user types a word before them. */
export function TypedConfirm() {
  // Read once at mount, so the screen keeps its question even when the waiting request changes.
  const [request] = useState(currentTypedRequest);
  return request ? <TypedQuestion request={request} /> : <NothingToConfirm />;
}

function TypedQuestion({ request }: { request: TypedRequest }) {
  const entry = resolveConfirm(request.id, request.ctx);
  const [typed, setTyped] = useState('');
  const { loading, failure, submit } = useTypedStep(request);
  useHeldBack(loading);

  const matches = typedMatches(typed, entry.typedKey);
  // Checked here as well, since the keyboard's done key calls this too and a disabled button
  // doesn't stop it.
  const send = () => {
    if (matches) submit();
  };
  return (
    <Page showBack={!loading}>
      <Text variant="title1" accessibilityRole="header">
        {entry.title}
      </Text>
      {entry.body && (
        <Text color={colors.textMuted} style={{ marginTop: space[4] }}>
          {entry.body}
        </Text>
      )}
      <Input
        label={entry.typedPrompt}
        placeholder={entry.typedKey ?? ''}
        value={typed}
        onChangeText={setTyped}
        autoCorrect={false}
        autoCapitalize="none"
        returnKeyType="done"
        onSubmitEditing={send}
        editable={!loading}
        containerStyle={{ marginTop: space[6], marginBottom: 0 }}
      />
      {failure && <ErrorText style={{ marginTop: space[2] }}>{failure}</ErrorText>}
      <Button
        title={entry.action}
        variant="danger"
        disabled={!matches}
        loading={loading}
        onPress={send}
        style={{ marginTop: space[6] }}
      />
      <Button
        title={entry.dismiss}
        variant="ghost"
        disabled={loading}
        onPress={goBack}
        style={{ marginTop: space[2] }}
      />
    </Page>
  );
}

function NothingToConfirm() {
  return (
    <Page showBack>
      <Text color={colors.textMuted} style={{ marginTop: space[2] }}>
        Nothing to confirm.
      </Text>
      <Button title="Back" variant="secondary" onPress={goBack} style={{ marginTop: space[5] }} />
    </Page>
  );
}

/**
 * The bottom inset is added to the scrolled content's padding, so the last button can be scrolled
 * clear of the screen's edge.
 */
function Page({ showBack, children }: { showBack: boolean; children: ReactNode }) {
  const { bottom } = useSafeAreaInsets();
  return (
    <View style={{ flex: 1, backgroundColor: colors.bg }}>
      <AppHeader showBack={showBack} onBack={goBack} />
      <SheetScroll
        contentContainerStyle={{
          paddingTop: space[2],
          paddingHorizontal: PAGE_PAD,
          paddingBottom: bottom + space[6],
        }}
      >
        {children}
      </SheetScroll>
    </View>
  );
}

/** Runs the request's step; the caller has its answer when the screen has gone. */
function useTypedStep(request: TypedRequest) {
  const { busy: loading, oneAtATime } = useOneAtATime();
  const [failure, setFailure] = useState<string | null>(null);
  // A ref, because the cleanup and the code after the step need the value of that moment, not the
  // one from an earlier render.
  const confirmed = useRef(false);
  const gone = useGone();
  // The one place where the request is answered. The cleanup reads the ref as the screen goes:
  // true after a finished step, false after a dismissal or when the step is still running.
  useEffect(() => () => settleTypedRequest(request, confirmed.current), [request]);

  async function submit(): Promise<void> {
    // After a success the screen takes a moment to close and is no longer loading. A press in that
    // time would run the step again.
    if (confirmed.current) return;
    await oneAtATime(async () => {
      setFailure(null);
      try {
        await request.run?.();
        // Set only once the step has come through. When it throws, this stays false, so the user
        // can try again.
        confirmed.current = true;
      } catch (error) {
        setFailure(stepFailure(error));
      }
    });
    // If the user has already left, going back would close another screen.
    if (confirmed.current && !gone.current) goBack();
  }
  return { loading, failure, submit };
}

/** Keeps the user on the screen while the step runs, so that nobody takes a success for a no. */
function useHeldBack(held: boolean): void {
  const navigation = useNavigation();
  useEffect(() => navigation.setOptions({ gestureEnabled: !held }), [navigation, held]);
  // An empty handler on purpose: it takes the back press and does nothing. Together with the
  // disabled gesture and the hidden header button, this closes the ways out until the step ends.
  useLayer(held, () => {});
}

function goBack(): void {
  // Opened directly, for instance by a link, the screen may have nothing behind it; then this does
  // nothing.
  if (router.canGoBack()) router.back();
}
