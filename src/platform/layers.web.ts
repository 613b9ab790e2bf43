import { router, useNavigation } from 'expo-router';
import { useEffect, useLayoutEffect, useRef } from 'react';
import type * as phone from './layers';

type Layer = {
  onBack: () => void;
  /** Another screen may have come over the one that it belongs to. */
  inFront: () => boolean;
};

/** Of two presses this close, the second was still meant for what stood there before. */
const DOUBLE_PRESS = { ms: 350, distance: 24 };
/** A mouse counts its clicks itself; by time alone, only what no hand does on purpose is taken for one. */
const TWITCH_MS = 150;

/** What lies over the page, the topmost last. */
let layers: Layer[] = [];
let changedAt = Number.NEGATIVE_INFINITY;

export const useLayer: typeof phone.useLayer = (open, onBack) => {
  const latest = useLatest({ onBack, navigation: useNavigation() });
  useEffect(() => {
    if (!open) return;
    const leave = enter({
      onBack: () => latest.current.onBack(),
      inFront: () => latest.current.navigation.isFocused(),
    });
    keepInApp();
    return leave;
  }, [open, latest]);
};

export const useScreenLayer: typeof phone.useScreenLayer = (inFront, onBack) => {
  const latest = useLatest(onBack);
  // Before all that opens together with the screen, and so lies over it.
  useLayoutEffect(() => {
    if (inFront) return enter({ onBack: () => latest.current(), inFront: () => true });
  }, [inFront, latest]);
};

function useLatest<Value>(value: Value) {
  const latest = useRef(value);
  useLayoutEffect(() => {
    latest.current = value;
  });
  return latest;
}

function enter(layer: Layer): () => void {
  layers = [...layers, layer];
  noteNewFront();
  return () => {
    layers = layers.filter((other) => other !== layer);
    noteNewFront();
  };
}

const topmost = () => layers.filter(({ inFront }) => inFront()).at(-1);

export const noteNewFront: typeof phone.noteNewFront = () => {
  changedAt = performance.now();
};

// On the way down and before all others, since each dialog would take the key for itself too.
let escaping = false;
window.addEventListener(
  'keydown',
  (event) => {
    const top = topmost();
    if (event.key !== 'Escape' || event.isComposing || !top) return;
    swallow(event);
    escaping = true;
    if (!event.repeat) top.onBack();
  },
  true,
);
window.addEventListener(
  'keyup',
  (event) => {
    if (event.key !== 'Escape' || !escaping) return;
    escaping = false;
    swallow(event);
  },
  true,
);

let lastPress = { at: Number.NEGATIVE_INFINITY, x: 0, y: 0 };
/** The press is the second half of a double press, and what it lands on came with the first. */
let late = false;
/** It is kept from everything. */
let deaf = false;
window.addEventListener(
  'pointerdown',
  (event) => {
    const at = performance.now();
    const near = Math.hypot(event.clientX - lastPress.x, event.clientY - lastPress.y) < DOUBLE_PRESS.distance;
    const gap = at - lastPress.at;
    late = near && gap < DOUBLE_PRESS.ms && changedAt > lastPress.at;
    deaf = late && (event.pointerType !== 'mouse' || gap < TWITCH_MS);
    if (!deaf) lastPress = { at, x: event.clientX, y: event.clientY };
  },
  true,
);
for (const type of ['pointerdown', 'pointerup', 'mousedown', 'mouseup', 'touchstart', 'touchend']) {
  window.addEventListener(type, (event) => deaf && event.stopImmediatePropagation(), true);
}
// A click without a count comes from the keyboard.
window.addEventListener('click', (event) => late && event.detail > (deaf ? 0 : 1) && swallow(event), true);

function swallow(event: Event): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}

// The browser has gone back already when it tells of it. It is sent forward again, and the app goes back by itself: a
// layer closes, a screen may hold its user, and the router, which loses its place when a browser moves it, keeps it.
const move = window.history.go.bind(window.history);
/** The move on its way, and the entry that it leads to: a busy browser may take a second for it. */
let moving: { who: 'app' | 'return'; to: string | undefined } | null = null;
let afterReturn: (() => void) | null = null;

function moveAs(who: 'app' | 'return', steps: number): void {
  moving = { who, to: entries?.entries()[(entries.currentEntry?.index ?? 0) + steps]?.key };
  move(steps);
}
window.history.go = (steps = 0) => moveAs('app', steps);

type Entry = { key: string; index: number; url: string | null };
type EntryChange = { from: Entry; navigationType: 'push' | 'replace' | 'traverse' | 'reload' | null };
type EntryHistory = {
  currentEntry: Entry | null;
  entries: () => Entry[];
  addEventListener: (type: 'currententrychange', listener: (event: EntryChange) => void) => void;
};
/** Older browsers don't have it; there the router follows the browser. */
const entries = (window as { navigation?: EntryHistory }).navigation;
const entryKey = () => entries?.currentEntry?.key;
const firstEntry = entryKey();
const behindFirst = entries?.entries()[(entries.currentEntry?.index ?? 0) - 1];
/** The first entry, once a second one for the same page lies over it. A page that is loaded anew may have both already. */
let outermost = behindFirst?.url === window.location.href ? behindFirst.key : undefined;
/** Entries made since the page was loaded: only for those does the app know what lies behind. */
const known = new Set([firstEntry, outermost]);
/** How far the last move went, backwards below zero. */
let steps = 0;
entries?.addEventListener('currententrychange', ({ from, navigationType }) => {
  if (navigationType === 'traverse') steps = (entries.currentEntry?.index ?? 0) - from.index;
  else known.add(entryKey());
});

window.addEventListener(
  'popstate',
  (event) => {
    const mover = moving?.to === entryKey() ? moving?.who : null;
    moving = null;
    if (mover === 'app') return;
    if (mover === 'return') {
      event.stopImmediatePropagation();
      afterReturn?.();
      afterReturn = null;
      return;
    }
    if (steps >= 0 || !known.has(entryKey())) return;
    const top = topmost();
    const goBack = top?.onBack ?? (router.canGoBack() ? router.back : null);
    if (goBack) {
      event.stopImmediatePropagation();
      afterReturn = goBack;
      moveAs('return', -steps);
    } else if (entryKey() === outermost) {
      event.stopImmediatePropagation();
      moveAs('app', -1);
    }
  },
  true,
);

export const keepInApp: typeof phone.keepInApp = () => {
  if (!firstEntry || outermost || entryKey() !== firstEntry) return;
  outermost = firstEntry;
  window.history.pushState(window.history.state, '');
};
