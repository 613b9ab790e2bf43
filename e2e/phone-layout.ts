import type { Page } from 'playwright-core';
import type { Node } from 'yoga-layout/load';

/** The layout engine of phones. It comes as a module that Node can load, but not the test runner. */
const yoga: typeof import('yoga-layout/load') = process.getBuiltinModule('module').createRequire(__filename)(
  'yoga-layout/load',
);
const { Align, Edge, FlexDirection, Justify, Wrap } = yoga;

const engine = yoga.loadYoga().then(({ Config, Node }) => {
  const config = Config.create();
  config.setErrata(yoga.Errata.All); // As React Native does.
  return () => Node.create(config);
});

/** A few points more or less go unnoticed. */
const NOTICED = 4;

const EDGES = { left: Edge.Left, top: Edge.Top, right: Edge.Right, bottom: Edge.Bottom };
const PROPERTIES = [
  'display position overflow-x overflow-y column-gap row-gap aspect-ratio',
  'flex-direction flex-wrap flex-grow flex-shrink flex-basis',
  'justify-content align-content align-items align-self',
  'width height min-width min-height max-width max-height',
  ...Object.keys(EDGES).map((edge) => `${edge} margin-${edge} padding-${edge} border-${edge}-width`),
].flatMap((names) => names.split(' '));

/** A part of a page: what its styles ask for, and how large the browser made it. */
type Box = {
  name: string;
  style: Record<string, string>;
  width: number;
  height: number;
  /** None in a text or a picture, which is taken to be as large on a phone. */
  parts: Box[] | null;
};

/** What is larger or smaller on a phone than in the browser. */
export async function otherwiseOnPhones(page: Page): Promise<string[]> {
  const root = await readBoxes(page);
  const node = layOut(root, await engine);
  node.calculateLayout(root.width, root.height);
  const found = differences(root, node);
  node.freeRecursive();
  return found;
}

/** Names the innermost boxes that differ: those around them only follow. */
function differences(box: Box, node: Node, around = ''): string[] {
  const name = box.name || around;
  const inside = (box.parts ?? []).flatMap((part, index) => differences(part, node.getChild(index), name));
  if (inside.length) return inside;
  const phone = node.getComputedLayout();
  return (['width', 'height'] as const)
    .filter((side) => Math.abs(phone[side] - box[side]) > NOTICED)
    .map((side) => `${side} ${phone[side]} on a phone, not ${Math.round(box[side])}, in "${name}"`);
}

function readBoxes(page: Page): Promise<Box> {
  return page.evaluate((properties) => {
    const isBox = (element: Element) => getComputedStyle(element).display === 'flex';
    const isShown = (element: Element) => {
      const { display, contentVisibility } = getComputedStyle(element);
      return display !== 'none' && contentVisibility !== 'hidden';
    };
    const read = (element: HTMLElement): Box => {
      const asked = element.computedStyleMap();
      const used = getComputedStyle(element);
      // A border that isn't drawn asks for a width too.
      const valueFor = (name: string) =>
        name.startsWith('border') ? used.getPropertyValue(name) : `${asked.get(name)}`;
      const hasBoxes = isBox(element) || Array.from(element.querySelectorAll('*')).some(isBox);
      const children = Array.from(element.children as HTMLCollectionOf<HTMLElement>);
      return {
        name: (element.ariaLabel || element.textContent || '').slice(0, 60),
        style: Object.fromEntries(properties.map((name) => [name, valueFor(name)])),
        width: Number.parseFloat(used.width),
        height: Number.parseFloat(used.height),
        parts: hasBoxes ? children.filter(isShown).map(read) : null,
      };
    };
    return read(document.getElementById('root')!);
  }, PROPERTIES);
}

/** Gives a box and all in it to the phone's engine. */
function layOut({ style, parts, width, height }: Box, newNode: () => Node): Node {
  const node = newNode();
  const word = (name: string) => style[name]!;
  const length = (name: string) => {
    const value = Number.parseFloat(word(name));
    if (Number.isNaN(value)) return undefined;
    return word(name).endsWith('%') ? (`${value}%` as const) : value;
  };
  if (word('display') === 'contents') node.setDisplay(yoga.Display.Contents);
  if (word('display') === 'flex') node.setFlexDirection(named(FlexDirection, word('flex-direction'))!);
  if (/absolute|fixed/.test(word('position'))) node.setPositionType(yoga.PositionType.Absolute);
  if (/auto|scroll/.test(word('overflow-x') + word('overflow-y'))) node.setOverflow(yoga.Overflow.Scroll);
  node.setFlexWrap(named(Wrap, word('flex-wrap')) ?? Wrap.NoWrap);
  node.setJustifyContent(named(Justify, word('justify-content')) ?? Justify.FlexStart);
  node.setAlignContent(named(Align, word('align-content')) ?? Align.FlexStart);
  node.setAlignItems(named(Align, word('align-items')) ?? Align.Stretch);
  node.setAlignSelf(named(Align, word('align-self')) ?? Align.Auto);
  node.setFlexGrow(Number(word('flex-grow')));
  node.setFlexShrink(Number(word('flex-shrink')));
  node.setFlexBasis(length('flex-basis'));
  node.setGap(yoga.Gutter.Column, length('column-gap'));
  node.setGap(yoga.Gutter.Row, length('row-gap'));
  node.setAspectRatio(length('aspect-ratio') as number | undefined);
  node.setWidth(length('width'));
  // Only sheets calculate it, and theirs is given by the phone.
  node.setHeight(/calc/.test(word('height') + word('max-height')) ? height : length('height'));
  node.setMinWidth(length('min-width'));
  node.setMinHeight(length('min-height'));
  node.setMaxWidth(length('max-width'));
  node.setMaxHeight(length('max-height'));
  for (const [name, edge] of Object.entries(EDGES)) {
    node.setPosition(edge, length(name));
    node.setMargin(edge, word(`margin-${name}`) === 'auto' ? 'auto' : length(`margin-${name}`));
    if (!parts) continue;
    node.setPadding(edge, length(`padding-${name}`));
    node.setBorder(edge, length(`border-${name}-width`) as number);
  }
  if (!parts) node.setMeasureFunc(() => ({ width, height }));
  for (const part of parts ?? []) node.insertChild(layOut(part, newNode), node.getChildCount());
  return node;
}

/** The engine's value for a word of CSS: `FlexStart` for "flex-start", which newer browsers call "flow-start". */
function named<Value>(values: Record<string, Value | string>, word: string): Value | undefined {
  const name = word.replace('flow', 'flex').replace(/(^|-)\w/g, (start) => start.slice(-1).toUpperCase());
  return values[name] as Value | undefined;
}
