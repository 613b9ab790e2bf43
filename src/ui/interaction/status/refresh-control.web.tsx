import Refresh from '@hugeicons/core-free-icons/RefreshIcon';
import { useEffect, useRef, useState } from 'react';
import { ActivityIndicator, type RefreshControlProps, View } from 'react-native';
import { Glyph } from '../../glyph';
import { Press } from '../../press';
import { colors, control, iconSize, radius, space } from '../../tokens';

/**
 * Browsers can't pull a page down: a small button at its top right, which no page uses, loads it anew. The page's
 * scroll view is the child.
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
  return (
    // As a scroll view takes its place among its neighbours, so does this around it.
    <View ref={page} style={[{ flexGrow: 1, flexShrink: 1 }, style]}>
      {enabled && onRefresh && atTop && (
        <Press
          label="Refresh"
          busy={refreshing}
          disabled={refreshing}
          onPress={onRefresh}
          reach={(control.target - SIZE) / 2}
          style={{
            position: 'absolute',
            zIndex: 1,
            right: space[4],
            top: 0,
            width: SIZE,
            height: SIZE,
            borderRadius: radius.full,
            alignItems: 'center',
            justifyContent: 'center',
          }}
          pressedStyle={{ opacity: 0.5 }}
        >
          {refreshing && spinner ? (
            <ActivityIndicator size="small" color={tintColor} />
          ) : (
            <Glyph glyph={Refresh} size={iconSize.sm} color={tintColor as string} />
          )}
        </Press>
      )}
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
