import Refresh from '@hugeicons/core-free-icons/RefreshIcon';
import { useEffect, useRef, useState } from 'react';
import { ActivityIndicator, type RefreshControlProps, View } from 'react-native';
import { Glyph } from '../../glyph';
import { Press } from '../../press';
import { colors, control, elevation, iconSize, radius, space } from '../../tokens';

/** Browsers can't pull a page down: a button in its corner loads it anew. The page's scroll view is the child. */
export function AppRefreshControl(props: RefreshControlProps) {
  return <PageWithButton {...props} spinner />;
}

/** The same for pages that show a `HouseRefreshIndicator` of their own. */
export function HouseRefreshControl(props: RefreshControlProps) {
  return <PageWithButton {...props} />;
}

function PageWithButton({
  refreshing,
  onRefresh,
  enabled = true,
  spinner = false,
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
          style={[
            {
              position: 'absolute',
              zIndex: 1,
              left: space[3],
              bottom: space[3],
              width: SIZE,
              height: SIZE,
              borderRadius: radius.full,
              backgroundColor: colors.card,
              alignItems: 'center',
              justifyContent: 'center',
            },
            elevation.float,
          ]}
          pressedStyle={{ backgroundColor: colors.sunk }}
        >
          {refreshing && spinner ? (
            <ActivityIndicator size="small" color={colors.accent} />
          ) : (
            <Glyph glyph={Refresh} size={iconSize.sm} color={colors.textMuted} />
          )}
        </Press>
      )}
      {children}
    </View>
  );
}

const SIZE = 36;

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
