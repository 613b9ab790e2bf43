import { type ReactNode, useCallback, useEffect, useId, useRef, useState } from 'react';
import { ScrollView, useWindowDimensions, View } from 'react-native';
import { nameLines } from '../base/font-scale';
import { colors, control, isAndroid, PAGE_PAD, space } from '../base/tokens';
import { Text } from '../text/text';
import { NativeSheet } from './native-sheet';
import { SHEET_GONE_CEILING_MS, sheetGone, sheetShown } from './sheet-tracker';
import { RevealContext, useReveal } from './use-reveal';
import { useSheetRoom } from './use-sheet-room';

type SheetContent = {
  title?: string;
  subtitle?: string;
  /** Under the body, as a rule the buttons. */
  footer?: ReactNode;
  /** What a screen reader calls the sheet when its title stands inside the body. With another one, that begins anew. */
  label?: string;
  children?: ReactNode;
};

type SheetProps = SheetContent & {
  visible: boolean;
  /** The user wants it closed: answer by setting `visible` to false. */
  onClose: () => void;
  /** "medium" is for long bodies: their end keeps some room before the footer. */
  size?: 'compact' | 'medium';
  /** Whether the user may leave without choosing. */
  dismissible?: boolean;
};

type Phase = 'hidden' | 'shown' | 'leaving';

/** The bottom sheet for choices, confirmations and small forms within a screen. */
export function Sheet({
  visible,
  onClose,
  size = 'compact',
  dismissible = true,
  label,
  title,
  subtitle,
  footer,
  children,
}: SheetProps) {
  const id = useId();
  const [phase, setPhase] = useState<Phase>('hidden');
  const [opening, setOpening] = useState(0);
  if (phase === 'hidden' && visible) setPhase('shown');
  if (phase === 'shown' && !visible) setPhase('leaving');

  const leave = useCallback(() => {
    setPhase('hidden');
    // A caller that keeps it visible sees a new sheet, not the old one that the user sent away.
    setOpening((count) => count + 1);
  }, []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each opening counts as a sheet of its own
  useEffect(() => {
    if (phase !== 'hidden') sheetShown(id);
    if (phase !== 'leaving') return;
    const ceiling = setTimeout(leave, SHEET_GONE_CEILING_MS);
    return () => clearTimeout(ceiling);
  }, [phase, opening, id, leave]);

  // Only once it is off the screen: until then a browser keeps the focus from what lies behind it.
  // biome-ignore lint/correctness/useExhaustiveDependencies: each opening counts as a sheet of its own
  useEffect(() => () => sheetGone(id), [id, opening]);

  // A sheet on its way out keeps what it showed, though its caller may have cleared it.
  const lastShown = useRef<SheetContent>({});
  const content = visible ? { title, subtitle, footer, label, children } : lastShown.current;
  useEffect(() => {
    lastShown.current = content;
  });

  if (phase === 'hidden') return null;
  return (
    <NativeSheet
      key={opening}
      presented={phase === 'shown'}
      dismissible={dismissible}
      label={content.title ?? content.label ?? 'Sheet'}
      onUserDismiss={onClose}
      onGone={leave}
    >
      <SheetBody {...content} size={size} onEscape={dismissible ? onClose : undefined} />
    </NativeSheet>
  );
}

function SheetBody({
  title,
  subtitle,
  footer,
  label,
  children,
  size,
  onEscape,
}: SheetContent & { size: SheetProps['size']; onEscape?: () => void }) {
  const { width } = useWindowDimensions();
  const { maxHeight, isLow } = useSheetRoom();
  const { scroll, reveal } = useReveal();
  // biome-ignore lint/correctness/useExhaustiveDependencies: another step would begin where the last one was scrolled to
  useEffect(() => scroll.ref.current?.scrollTo({ y: 0, animated: false }), [label]);
  const words = subtitle && (
    <Text
      variant="caption"
      color={colors.textMuted}
      style={[
        { textAlign: 'center' },
        isLow ? { marginTop: space[4] } : { marginTop: -space[2], marginBottom: space[4] },
      ]}
    >
      {subtitle}
    </Text>
  );
  const foot = footer && <View style={{ marginTop: space[3] }}>{footer}</View>;
  return (
    <View
      collapsable={false}
      accessibilityViewIsModal
      onAccessibilityEscape={onEscape}
      style={{
        maxWidth: width,
        maxHeight,
        paddingTop: space[5],
        paddingHorizontal: PAGE_PAD,
        paddingBottom: footer ? space[6] : 0,
      }}
    >
      {title && (
        <View style={{ minHeight: control.buttonSm, justifyContent: 'center', marginBottom: space[4] }}>
          <Text
            variant="title2"
            numberOfLines={nameLines()}
            accessibilityRole="header"
            // In a browser the dialog brings a heading of its own for screen readers, with the same words.
            aria-hidden={!isAndroid}
            style={{ textAlign: 'center' }}
          >
            {title}
          </Text>
        </View>
      )}
      {!isLow && words}
      {/* What fits a usual phone can be too high for a small one, and for large letters. */}
      <ScrollView
        {...scroll}
        keyboardShouldPersistTaps="handled"
        style={{
          flexGrow: 0,
          flexShrink: 1,
          marginHorizontal: -PAGE_PAD,
          marginTop: -RIM,
          marginBottom: footer ? -RIM : 0,
        }}
        contentContainerStyle={{
          paddingHorizontal: PAGE_PAD,
          paddingTop: RIM,
          paddingBottom: (footer ? RIM : space[6]) + (size === 'medium' ? space[2] : 0),
        }}
      >
        <RevealContext value={reveal}>{children}</RevealContext>
        {/* The field comes first there. */}
        {isLow && words}
        {isLow && foot}
      </ScrollView>
      {!isLow && foot}
    </View>
  );
}

/** How far the scrolling part goes beyond the body, so that focus rings and widened touch areas fit in. */
const RIM = space[1];
