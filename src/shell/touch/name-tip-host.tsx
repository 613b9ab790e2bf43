import { type ReactNode, type RefObject, useRef, useState } from 'react';
import { View } from 'react-native';
import { hapticSelect } from '@/platform/haptics';
import { type NameTipAnchor, NameTipContext, type NameTipHostOperations } from '@/ui/controls/name-tip';
import { NameBubble } from './name-bubble';
import type { Rect } from './place-bubble';

type Tip = { id: string; text: string; rect: Rect };

/** Shows the name of a face that is held, and of each face of its row that the finger slides to. */
export function NameTipHost({ children, inSheet = false }: { children: ReactNode; inSheet?: boolean }) {
  const [tip, setTip] = useState<Tip | null>(null);
  const [tips] = useState(() => ({ ...createNameTips(setTip, measureOnScreen, inSheet), SheetHost }));
  return (
    <NameTipContext value={tips}>
      {children}
      {tip && <TipLayer {...tip} inSheet={inSheet} />}
    </NameTipContext>
  );
}

const SheetHost = ({ children }: { children: ReactNode }) => <NameTipHost inSheet>{children}</NameTipHost>;

function TipLayer({ text, rect, inSheet }: Tip & { inSheet: boolean }) {
  // In a wide window the app stands in a column of its own, and the bubble with it.
  const layer = useRef<View>(null);
  const [corner, setCorner] = useState<{ x: number; y: number } | null>(null);
  return (
    <View
      ref={layer}
      onLayout={() => layer.current?.measureInWindow((x, y) => setCorner({ x, y: inSheet ? y : 0 }))}
      style={{ position: 'absolute', inset: 0, pointerEvents: 'none' }}
    >
      {corner && <NameBubble text={text} rect={{ ...rect, x: rect.x - corner.x, y: rect.y - corner.y }} />}
    </View>
  );
}

export function createNameTips(
  show: (tip: Tip | null) => void,
  measure: typeof measureOnScreen = measureOnScreen,
  /** There a phone measures from the sheet's own corner, as the bubble is placed. */
  inSheet = false,
): NameTipHostOperations {
  const anchors = new Map<string, NameTipAnchor>();
  /** Of the present press; a new press measures anew. */
  const rects = new Map<string, Rect>();
  /** From measured places to those of the touch. */
  let offset = { x: 0, y: 0 };
  let shown: string | null = null;
  /** Tells late measures of an earlier press from this one's. */
  let press = 0;

  const showAt = (anchor: NameTipAnchor, rect: Rect) => {
    hapticSelect();
    show({ id: anchor.id, text: anchor.text, rect: { ...rect, x: rect.x + offset.x, y: rect.y + offset.y } });
  };

  return {
    register(anchor) {
      anchors.set(anchor.id, anchor);
      return () => {
        if (anchors.get(anchor.id) === anchor) anchors.delete(anchor.id);
        rects.delete(anchor.id);
      };
    },

    open(id, touch) {
      const anchor = anchors.get(id);
      if (!anchor) return;
      const fresh = shown === null;
      if (fresh) {
        press += 1;
        rects.clear();
        offset = { x: 0, y: 0 };
      }
      const own = press;
      shown = id;
      measure(anchor.ref, (rect) => {
        if (own !== press || shown !== id || !rect) return;
        if (fresh && !inSheet) {
          offset = { x: touch.absoluteX - touch.x - rect.x, y: touch.absoluteY - touch.y - rect.y };
        }
        rects.set(id, rect);
        showAt(anchor, rect);
      });
      if (!fresh) return;
      for (const other of anchors.values()) {
        if (other.id === id) continue;
        measure(other.ref, (rect) => {
          if (own === press && rect) rects.set(other.id, rect);
        });
      }
    },

    move(id, x, y) {
      const pressed = rects.get(id);
      if (shown === null || !pressed) return;
      const reached = faceUnder({ x: pressed.x + x, y: pressed.y + y }, pressed, rects, shown);
      const anchor = reached && anchors.get(reached);
      if (!anchor) return;
      shown = reached;
      showAt(anchor, rects.get(reached)!);
    },

    close() {
      if (shown === null) return;
      shown = null;
      press += 1;
      show(null);
    },
  };
}

/** Another face of the pressed one's row that the finger is at; it need not be exactly on the row. */
function faceUnder(
  finger: { x: number; y: number },
  pressed: Rect,
  rects: Map<string, Rect>,
  shown: string,
): string | null {
  const middle = pressed.y + pressed.height / 2;
  if (Math.abs(finger.y - middle) > pressed.height) return null;
  for (const [id, { x, y, width, height }] of rects) {
    const inRow = Math.abs(y + height / 2 - middle) <= pressed.height / 2;
    if (id !== shown && inRow && finger.x >= x && finger.x <= x + width) return id;
  }
  return null;
}

function measureOnScreen(ref: RefObject<View | null>, done: (rect: Rect | null) => void): void {
  ref.current?.measureInWindow((x, y, width, height) => done(width ? { x, y, width, height } : null));
}
