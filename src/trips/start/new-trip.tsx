/*
 * Lays out the sheet for starting a trip: name and place, cover, dates, people and a stamp that
 * previews them, with the start button in a foot over the scrolling content. Form, draft and
 * stages come from useNewTrip; the page passes changes into it and draws what it returns. After
 * start, the button shows loading at the stage 'creating' and is disabled at 'stamping', when the
 * stamp gets its cue and answers through trip.stamped. The page itself holds just the open date
 * cell and the refs for scrolling and focus.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { type Ref, useRef, useState } from 'react';
import {
  type ScrollView,
  StyleSheet,
  TextInput,
  type TextInputProps,
  useWindowDimensions,
  View,
} from 'react-native';
import { KeyboardStickyView } from 'react-native-keyboard-controller';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useSession } from '@/core/session/session-provider';
import { goBackOr } from '@/shell/navigation/leave';
import {
  Button,
  Card,
  colors,
  control,
  ErrorText,
  MAX_FONT_SCALE,
  PAGE_PAD,
  radius,
  SheetScroll,
  SheetTop,
  space,
  Text,
  type,
} from '@/ui';
import { reduceMotion } from '@/ui/base/motion';
import { alpha } from '@/ui/base/palette';
import { scaledText } from '@/ui/base/scaled-text';
import { DraftRestored } from '@/ui/states';
import { useToastsAbove } from '@/ui/toasts';
import { datesUntouched, goingLine, postmark, stampDates, startLabel } from '../date-words';
import { CoverRow } from './cover-row';
import { DatesCard, type OpenCell } from './dates-card';
import { PeopleCard } from './people-card';
import { STAMP_HEIGHT, STAMP_WIDTH, type StampPerson, TripStamp } from './trip-stamp';
import { useNewTrip } from './use-new-trip';
import { useFriends } from './use-people-to-invite';

const TEXT_MAX = 80;
/**
 * Height of the gradient above the button. It also enters the scroll view's bottomOffset along
 * with the button's height and a gap, so changing it moves both.
 */
const FADE = 48;

/** The sheet on which a trip is started. */
export function NewTrip() {
  const { session, profile } = useSession();
  // The fallbacks give the stamp and the people card something to draw while there is no session
  // or profile. Without a session, 'you' is also the id that useNewTrip gets.
  const me: StampPerson = {
    id: session?.user.id ?? 'you',
    name: profile?.name || 'You',
    avatarUrl: profile?.avatar_url ?? null,
  };
  const friends = useFriends(session?.user.id);
  const scroll = useRef<ScrollView>(null);
  const nameField = useRef<TextInput>(null);
  const placeField = useRef<TextInput>(null);
  const [openCell, setOpenCell] = useState<OpenCell>(null);
  // The hook has no hold on the layout, so when the name is missing it calls back here. The page
  // then goes to the top, without animation if motion is reduced, and focuses the name field.
  const trip = useNewTrip(me.id, {
    onNameless: () => {
      scroll.current?.scrollTo({ y: 0, animated: !reduceMotion() });
      nameField.current?.focus();
    },
  });
  const { form, today } = trip;
  // Friends come first, and somebody found is added only if no friend has the same id: friends 1
  // and 2 with 2 and 3 found give 1, 2, 3.
  const people = [...friends, ...form.found.filter(({ id }) => !friends.some((friend) => friend.id === id))];
  // Caps the stamp on narrow windows: at a width of 320 it gets at most 256, which is 320 less 64.
  const { width } = useWindowDimensions();
  // The foot pads itself by this inset and is shifted down by the same amount while the keyboard
  // is open. Without the shift, the padding would show as an empty strip above the keyboard.
  const { bottom } = useSafeAreaInsets();
  // Receives the layout of the box around the button, and again whenever that layout changes.
  const toastsAbove = useToastsAbove();

  // The foot lies over the scroll view, so the content ends with 160 plus the inset as padding and
  // its last part can be scrolled clear. The stamp's top margin takes off space[3] because the
  // container's gap already adds that much. Dates nobody has touched go to the stamp as null, so
  // it doesn't present the defaults as a choice.
  return (
    <View style={{ flex: 1, backgroundColor: colors.bg }}>
      <SheetTop title="New trip" onClose={() => goBackOr('/')} />
      <SheetScroll
        ref={scroll}
        bottomOffset={FADE + control.button + space[3]}
        showsVerticalScrollIndicator={false}
        contentContainerStyle={{ gap: space[3], paddingHorizontal: PAGE_PAD, paddingBottom: 160 + bottom }}
      >
        {trip.restored && <DraftRestored onClear={trip.clearDraft} />}
        <Card pad="compact" style={{ marginBottom: 0, padding: 0 }}>
          <FieldRow
            ref={nameField}
            label="Name"
            placeholder="Blue Mountains weekend"
            value={form.name}
            onChangeText={(name) => trip.change({ name })}
            missing={trip.nameMissing}
            autoFocus
            returnKeyType="next"
            submitBehavior="submit"
            onSubmitEditing={() => placeField.current?.focus()}
          />
          <View style={{ height: 1, marginHorizontal: space[4], backgroundColor: colors.hairline }} />
          <FieldRow
            ref={placeField}
            label="Where"
            placeholder="Katoomba, NSW (optional)"
            value={form.destination}
            onChangeText={(destination) => trip.change({ destination })}
            returnKeyType="done"
          />
        </Card>
        {trip.nameMissing && <ErrorText>Even just where you’re going</ErrorText>}
        <CoverRow value={form.cover} onChange={(cover) => trip.change({ cover })} />
        <DatesCard
          start={form.start}
          end={form.end}
          open={openCell}
          onOpen={setOpenCell}
          onStart={trip.pickStart}
          onEnd={(end) => trip.change({ end })}
        />
        <PeopleCard
          me={me}
          people={people}
          invited={form.invited}
          onToggle={trip.togglePerson}
          onFound={trip.addFound}
        />
        <View style={{ alignItems: 'center', minHeight: STAMP_HEIGHT, marginTop: space[7] - space[3] }}>
          <TripStamp
            width={Math.min(STAMP_WIDTH, width - 64)}
            cover={form.cover}
            name={trip.name || null}
            place={trip.destination || null}
            dates={
              datesUntouched(form.start, form.end, today) ? null : stampDates(form.start, form.end, today)
            }
            faces={[me, ...form.invited]}
            going={goingLine(form.invited.length)}
            postmark={postmark(form.start)}
            stamping={trip.stage === 'stamping'}
            onStamped={trip.stamped}
          />
        </View>
      </SheetScroll>
      <KeyboardStickyView offset={{ closed: 0, opened: bottom }} style={styles.foot}>
        <LinearGradient
          colors={[alpha(colors.bg, 0), colors.bg]}
          style={{ height: FADE, pointerEvents: 'none' }}
        />
        <View
          onLayout={toastsAbove}
          style={{
            paddingHorizontal: PAGE_PAD,
            paddingBottom: bottom + space[3],
            backgroundColor: colors.bg,
          }}
        >
          <Button
            title={startLabel(form.invited.length)}
            icon="airplane-outline"
            loading={trip.stage === 'creating'}
            disabled={trip.stage === 'stamping'}
            onPress={() => {
              // Comes before start and doesn't wait for its outcome, so the date wheels fold away
              // even when the name turns out to be missing.
              setOpenCell(null);
              // The promise is dropped on purpose: progress comes back through trip.stage.
              void trip.start();
            }}
          />
        </View>
      </KeyboardStickyView>
    </View>
  );
}

/**
 * Takes ref as an ordinary prop and passes it on with the rest to the TextInput. This needs a
 * React that hands ref to function components; an older one would withhold it, and focusing from
 * the page would do nothing.
 */
type FieldRowProps = TextInputProps & { label: string; missing?: boolean; ref: Ref<TextInput> };

/** A field with its name before it; the one in use is outlined. */
function FieldRow({ label, missing = false, ...field }: FieldRowProps) {
  // The handlers that set this stand after the spread, as does style, so a caller's own onFocus,
  // onBlur or style would be lost. What stands before the spread, such as maxLength, can be
  // replaced by a caller.
  const [focused, setFocused] = useState(false);
  // The border keeps its width and only changes colour, and the padding is one less to make up for
  // it, so nothing moves on focus. A missing value outranks focus, so the field keeps the negative
  // colour while it is being filled in.
  return (
    <View
      style={{
        flexDirection: 'row',
        alignItems: 'center',
        gap: space[2],
        paddingHorizontal: space[4] - 1,
        borderWidth: 1,
        borderRadius: radius.md - 1,
        borderColor: missing ? colors.negative : focused ? colors.tripAccent : 'transparent',
      }}
    >
      <Text aria-hidden variant="micro" color={colors.textMuted} numberOfLines={1} style={{ minWidth: 52 }}>
        {label}
      </Text>
      <TextInput
        aria-label={label}
        placeholderTextColor={colors.textFaint}
        maxLength={TEXT_MAX}
        maxFontSizeMultiplier={MAX_FONT_SCALE}
        {...field}
        onFocus={() => setFocused(true)}
        onBlur={() => setFocused(false)}
        style={[
          scaledText(type.body, MAX_FONT_SCALE),
          { flex: 1, minWidth: 0, minHeight: 50, color: colors.text, outlineWidth: 0 },
        ]}
      />
    </View>
  );
}

/**
 * With "box-none" the foot itself lets touches through to the content behind it, while the button
 * inside still takes its own. The gradient is a child too, so it needs its own 'none' to stay out
 * of the way.
 */
const styles = StyleSheet.create({
  // Browsers understand "box-none" only in a style sheet.
  foot: { position: 'absolute', left: 0, right: 0, bottom: 0, pointerEvents: 'box-none' },
});
