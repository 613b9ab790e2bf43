import { type ComponentPropsWithRef, type Ref, useCallback, useEffect, useLayoutEffect, useRef } from 'react';
import { Text } from 'react-native';
import { scaledText } from '../base/scaled-text';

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
  const look = allowFontScaling ? scaledText(style, maxFontSizeMultiplier || Infinity) : style;
  // Phones never squeeze a text that doesn't ask for it; browsers would, and cut it off. In one that does ask, phones
  // break long words; browsers would push out what stands beside them.
  return <Text {...props} ref={fitRef} style={[{ flexShrink: 0, minWidth: 0 }, look]} />;
}

/** Measures the line at its full size and sets the size that fits, after each drawing, resize and font load. */
function useShrinkToFit(enabled: boolean, smallest: number, outer: Ref<Text> | undefined) {
  const element = useRef<HTMLElement | null>(null);

  /** What stands in the line's style by itself, while smaller measures stand in its place. */
  const shrunk = useRef<{ own: Measures; small: Measures } | null>(null);

  const fit = useCallback(() => {
    const line = element.current;
    if (!line || !enabled) return;
    if (shrunk.current && shrunk.current.small.fontSize === line.style.fontSize)
      Object.assign(line.style, shrunk.current.own);
    shrunk.current = null;
    if (line.clientWidth === 0 || roomFor(line) >= 1) return;
    const own = measuresOf(line.style);
    const full = measuresOf(getComputedStyle(line));
    let scale = 1;
    // Letters don't shrink quite as told, but in steps, so it can take several looks.
    for (let looks = 0; looks < 10 && roomFor(line) < 1; looks += 1) {
      scale = Math.max(smallest, Math.floor(scale * roomFor(line) * 100) / 100);
      // The line keeps its height, as on phones.
      line.style.fontSize = `${Number.parseFloat(full.fontSize) * scale}px`;
      line.style.letterSpacing = `${(Number.parseFloat(full.letterSpacing) || 0) * scale}px`;
    }
    shrunk.current = { own, small: measuresOf(line.style) };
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

/**
 * The line's width for each point of its text: below 1 the text is cut. In fractions, as half a point too much costs an
 * amount its cents.
 */
function roomFor(line: HTMLElement): number {
  const text = document.createRange();
  text.selectNodeContents(line);
  return line.getBoundingClientRect().width / text.getBoundingClientRect().width;
}

type Measures = Pick<CSSStyleDeclaration, 'fontSize' | 'letterSpacing'>;

const measuresOf = ({ fontSize, letterSpacing }: Measures): Measures => ({ fontSize, letterSpacing });
