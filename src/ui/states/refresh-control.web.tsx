import Refresh from '@hugeicons/core-free-icons/RefreshIcon';
import { useEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { ActivityIndicator, type RefreshControlProps, StyleSheet, View } from 'react-native';
import { colors, control, iconSize, radius, space } from '../base/tokens';
import { Press } from '../controls/press';
import { useHeaderEnd } from '../headers/header-end';
import { HEADER_BUTTON, HEADER_DISC } from '../headers/header-metrics';
import { Glyph } from '../icons/glyph';

/**
 * Browsers can't pull a page down: a small button loads it anew. It stands among those of the screen's header, else at
 * the page's top right, which no page uses. The page's scroll view is the child.
 */
export function AppRefreshControl(props: RefreshControlProps) {
  return <PageWithButton {...props} spinner />;
}

/** The same for pages with a dark top that show a `HouseRefreshIndicator` of their own. */
export function HouseRefreshControl(props: RefreshControlProps) {
  return <PageWithButton tintColor={colors.onInkMuted} {...props} />;
}

function PageWithButton({
  refreshing,
  onRefresh,
  enabled = true,
  spinner = false,
  tintColor = colors.textMuted,
  style,
  children,
}: RefreshControlProps & { spinner?: boolean }) {
  const page = useRef<View>(null);
  const atTop = useAtTop(page);
  const headerEnd = useHeaderEnd(page);
  const sign =
    refreshing && spinner ? (
      <ActivityIndicator size="small" color={tintColor} />
    ) : (
      <Glyph glyph={Refresh} size={headerEnd ? iconSize.md : iconSize.sm} color={tintColor as string} />
    );
  const button = (
    <Press
      label="Refresh"
      busy={refreshing}
      disabled={refreshing}
      onPress={onRefresh}
      reach={headerEnd ? 0 : (control.target - SIZE) / 2}
      style={headerEnd ? styles.inHeader : styles.inCorner}
      pressedStyle={{ opacity: 0.5 }}
    >
      {headerEnd ? <View style={styles.disc}>{sign}</View> : sign}
    </Press>
  );
  return (
    // As a scroll view takes its place among its neighbours, so does this around it.
    <View ref={page} style={[{ flexGrow: 1, flexShrink: 1 }, style]}>
      {enabled && onRefresh && (headerEnd ? createPortal(button, headerEnd) : atTop && button)}
      {children}
    </View>
  );
}

const SIZE = 24;

/** Whether the page stands at its beginning, where a phone could pull it. */
function useAtTop(page: { current: View | null }): boolean {
  const [atTop, setAtTop] = useState(true);
  useEffect(() => {
    const element = page.current as unknown as HTMLElement;
    const follow = ({ target }: Event) => {
      if ((target as HTMLElement).parentElement === element)
        setAtTop((target as HTMLElement).scrollTop < space[2]);
    };
    element.addEventListener('scroll', follow, { capture: true, passive: true });
    return () => element.removeEventListener('scroll', follow, { capture: true });
  }, [page]);
  return atTop;
}

const centred = { alignItems: 'center', justifyContent: 'center', borderRadius: radius.full } as const;

const styles = StyleSheet.create({
  inCorner: {
    ...centred,
    position: 'absolute',
    zIndex: 1,
    right: space[4],
    top: 0,
    width: SIZE,
    height: SIZE,
  },
  inHeader: { ...centred, width: HEADER_BUTTON, height: HEADER_BUTTON },
  disc: { ...centred, width: HEADER_DISC, height: HEADER_DISC, backgroundColor: colors.card },
});
