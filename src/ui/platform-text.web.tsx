import { type ComponentPropsWithRef, type Ref, useCallback, useEffect, useLayoutEffect, useRef } from 'react';
import { StyleSheet, Text, type TextStyle } from 'react-native';

export type PlatformTextProps = ComponentPropsWithRef<typeof Text>;

/** Text that follows the browser's font-size setting up to its cap, and that can shrink to fit its line. */
export function PlatformText({
  maxFontSizeMultiplier,
  allowFontScaling = true,
  adjustsFontSizeToFit = false,
  minimumFontScale = 0,
  style,
  ref,
  ...props
}: PlatformTextProps) {
  const fitRef = useShrinkToFit(adjustsFontSizeToFit, minimumFontScale, ref);
  const scale = allowFontScaling ? Math.min(browserFontScale(), maxFontSizeMultiplier || Infinity) : 1;
  return <Text {...props} ref={fitRef} style={scale === 1 ? style : [style, scaled(style, scale)]} />;
}

/** Browsers show their font-size setting as the size of the root element, 16 unless the user changed it. */
const NORMAL_ROOT_SIZE = 16;
let fontScale: number | undefined;

function browserFontScale(): number {
  fontScale ??=
    Number.parseFloat(getComputedStyle(document.documentElement).fontSize) / NORMAL_ROOT_SIZE || 1;
  return fontScale;
}

function scaled(style: PlatformTextProps['style'], scale: number): TextStyle {
  const { fontSize, lineHeight } = StyleSheet.flatten(style) ?? {};
  return {
    ...(fontSize !== undefined && { fontSize: fontSize * scale }),
    ...(lineHeight !== undefined && { lineHeight: lineHeight * scale }),
  };
}

/** Measures the line at its full size and sets the size that fits, after each drawing, resize and font load. */
function useShrinkToFit(enabled: boolean, smallest: number, outer: Ref<Text> | undefined) {
  const element = useRef<HTMLElement | null>(null);

  const fit = useCallback(() => {
    const line = element.current;
    if (!line || !enabled) return;
    line.style.zoom = '';
    const full = line.scrollWidth;
    if (full > line.clientWidth && line.clientWidth > 0) {
      line.style.zoom = String(Math.max(smallest, Math.floor((line.clientWidth / full) * 100) / 100));
    }
  }, [enabled, smallest]);

  useLayoutEffect(fit);

  useEffect(() => {
    if (!enabled || !element.current) return;
    const resize = new ResizeObserver(fit);
    resize.observe(element.current.parentElement ?? element.current);
    document.fonts.addEventListener('loadingdone', fit);
    return () => {
      resize.disconnect();
      document.fonts.removeEventListener('loadingdone', fit);
    };
  }, [enabled, fit]);

  return useCallback(
    (node: Text | null) => {
      element.current = node as unknown as HTMLElement | null;
      if (typeof outer === 'function') outer(node);
      else if (outer) outer.current = node;
    },
    [outer],
  );
}
