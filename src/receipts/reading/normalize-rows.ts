/** Turns the printed rows of a receipt into its lines, and checks them against its total. */
import { toCents, toDollars } from '@/money/money';
import type { Measure } from '../lines/measures';
import type { LineKind, ReceiptParse } from '../records';
import {
  classifyRow,
  hasProductResidue,
  type Modifier,
  modifier,
  PAID_AHEAD,
  type RowClass,
  skippedProduct,
} from './classify-row';
import { resolveMerchant } from './merchant';
import { extractPurchaseMoment } from './purchase-text';
import { agree, type PrintedAmounts, resolveTotal } from './resolve-total';
import {
  cleanName,
  DATE_LIKE,
  hasWord,
  MAX_ROUND_OFF_CENTS,
  money,
  trailingAmount,
  wordsOf,
} from './row-text';
import {
  attach,
  currentCents,
  findByDescriptor,
  isLive,
  isProduct,
  leadingDigitCents,
  nameTokens,
  parsedItem,
  sharesToken,
  sumOf,
  voidTargetByName,
  type WorkLine,
  workLine,
} from './work-lines';

/** The difference that a till may round away when a receipt speaks of rounding, and when it doesn't. */
const AUTO_ROUND_CENTS = 4;
const SILENT_ROUND_CENTS = 2;
/** Every one of them doubles the ways to repair a receipt. */
const MAX_SUSPECTS = 10;

const GIFT_CARD = /^gift\s*card/i;
/** What was asked for or taken from a card; more may be handed over in cash. */
const AMOUNT_DUE =
  /\b(?:due|to\s*pay|charged|eft(?:pos)?|visa|master\s*card|amex|debit|credit)\b|^(?:amount|card|balance)\b/i;
/** The tax, and not the total: "GST INCLUDED IN TOTAL 4.16". */
const TAX_IN_TOTAL = /\b(?:gst|tax)\s*(?:is\s*)?incl(?:uded|\.)?\s*in\b|\btotal\s*includes\s*(?:gst|tax)\b/i;
const RETURN = /^return\s/i;
const REFUND = /^(?:refund|return)(?:ed)?\s/i;
/** Stands alone above what was brought back. */
const REFUND_HEAD = /^\W*(?:refund|return)(?:ed|s)?\W*$/i;

const BY_OTHER_MEASURE =
  /^\d+[.,]\d+\s*(?:(?:l|ltrs?|lit(?:re|er)s?|lbs?|oz|gal(?:lons?)?)\b|(?:m|mtrs?|met(?:re|er)s?)\s*@)/i;

/** Some shops print a product's price beside its code, below its name. */
const CODE_WITH_PRICE = /^\d{5,14}\s+[$\d]/;

/** A row with nothing but an amount. */
const ROUNDING_AMOUNT = /^([-−])?\s*\$?\s*(\d{1,4}[.,]\d{2})\s*(-)?$/;

type RowHints = {
  /** A total known from elsewhere. */
  printedCents?: number | null;
  /** What each row is, where it is known. */
  kinds?: readonly (LineKind | null)[];
  measures?: readonly Measure[];
};

export function normalizeRows(
  rows: readonly string[],
  printedCents?: RowHints['printedCents'],
  kinds?: RowHints['kinds'],
  measures?: RowHints['measures'],
): ReceiptParse {
  const hints = { printedCents, kinds, measures };
  const firstRead = readRows(rows, hints);
  const products = skippedProducts(rows, firstRead);
  const read = products.size > 0 ? readRows(rows, hints, products) : firstRead;
  const { warnings } = read;
  const lines = withoutMisreadTotal(withProducts(read), read.totals);
  const printed: PrintedAmounts = {
    totals: read.totals,
    tenders: read.tenders,
    all: read.printed,
    others: read.skipped.map(({ cents }) => cents),
    cashOutCents: read.cashOutCents,
    lineCount: lines.length,
  };
  repairLeadingDigits(lines, printed);
  const found = resolveTotal(sumOf(lines), printed) ?? largestTotal(printed, read.due, sumOf(lines));
  const total = found === null ? null : found + roundedAfter(lines, found);
  const kept = total === null ? lines : withoutDuplicates(lines, total);
  if (total !== null) roundOff(kept, total, read.roundingSeen);

  const itemsTotal = sumOf(kept);
  const discrepancy = total === null ? 0 : total - itemsTotal;
  const balanced = agree(discrepancy, 0);
  const { name, known } = resolveMerchant(rows, read.merchantHint);
  return {
    merchant: name,
    merchantKnown: known,
    items: kept.map(parsedItem),
    total: total === null ? null : toDollars(total),
    subtotal: read.subtotalCents === null ? null : toDollars(read.subtotalCents),
    ...extractPurchaseMoment(rows),
    itemsTotal: toDollars(itemsTotal),
    savings: toDollars(savingsOf(kept)),
    cashOut: read.cashOutCents > 0 ? toDollars(read.cashOutCents) : null,
    discrepancy: toDollars(discrepancy),
    balanced,
    warnings:
      total === null || balanced
        ? warnings
        : [...warnings, mismatch(toDollars(itemsTotal), toDollars(total))],
  };
}

export const mismatch = (itemsTotal: number, total: number): string =>
  `Items add up to ${itemsTotal.toFixed(2)} but the receipt total says ${total.toFixed(2)}.`;

/** Whether every item of the second list appears in the first. */
export const coversItems = (
  items: readonly { name: string }[],
  others: readonly { name: string }[],
): boolean =>
  others.every(({ name }) => {
    const tokens = nameTokens(name);
    return tokens.length === 0 || items.some((item) => sharesToken(tokens, item.name));
  });

type Row = { text: string; read: RowClass; given: boolean };

type Products = ReadonlyMap<number, RowClass>;

function rowsOf(texts: readonly string[], kinds: RowHints['kinds'], products: Products): Row[] {
  return texts.map((text, index) => {
    const kind = kinds?.[index];
    const line = kind && kind !== 'product' ? givenLine(text.trim(), kind) : null;
    return {
      text: text.trim(),
      read: line ?? products.get(index) ?? classifyRow(text),
      given: !!kind && kind !== 'product',
    };
  });
}

function givenLine(text: string, line: Exclude<LineKind, 'product'>): RowClass | null {
  const amount = trailingAmount(text);
  if (!amount?.cents) return null;
  return {
    kind: 'line',
    line,
    name: line === 'round_off' ? 'Round off' : cleanName(text.slice(0, -amount.length)) || 'Adjustment',
    cents: line === 'bill_discount' ? -Math.abs(amount.cents) : amount.cents,
    signed: amount.signed,
  };
}

/** Goes down the receipt once, and gives every row its place on a line or among the printed amounts. */
function readRows(
  texts: readonly string[],
  { printedCents, kinds, measures }: RowHints,
  products: Products = new Map(),
) {
  const rows = rowsOf(texts, kinds, products);
  const hasSubtotal = rows.some(({ read }) => read.kind === 'subtotal');
  const rounding = roundingAmounts(rows);
  const lines: WorkLine[] = [];
  const warnings: string[] = [];
  const totals: number[] = [];
  /** One that can be nothing else. */
  let totalSeen = false;
  /** What the lines above the first total come to. */
  let centsAtTotal: number | null = null;
  /** How many of the lines are the bill, where a total below them says so. */
  let explained = 0;
  const tenders: number[] = [];
  const due: number[] = [];
  const printed: number[] = [];
  const skipped: { index: number; cents: number; aboveTotal: boolean; printedAs?: 'total' | 'tender' }[] = [];
  let roundingSeen = rows.some(({ read }) => read.kind === 'rounding-label');
  let merchantHint: string | null = null;
  let subtotalCents: number | null = null;
  let cashOutCents = 0;
  let afterTotal = false;
  /** A name without a price, which the next row may bring. */
  let pendingName: string | null = null;
  /** Modifiers before any product that they could be about. */
  let pending: Modifier[] = [];

  const change = (target: WorkLine | undefined, row: Modifier) => {
    const warning = target ? attach(lines, target, row) : null;
    if (!target) pending.push(row);
    if (warning) warnings.push(warning);
  };
  const addProduct = (line: WorkLine) => {
    lines.push(line);
    const waiting = pending;
    pending = [];
    for (const row of waiting) change(line, row);
    afterTotal = false;
  };
  const addRounding = (cents: number) => {
    lines.push(workLine('round_off', 'Round off', cents));
    roundingSeen = true;
  };
  const latestProduct = () => lines.findLast(isProduct);

  const changeByRow = (row: Modifier, index: number): number => {
    const { adjustment, cents, descriptor, multibuy, label } = row;
    const isSaving = adjustment === 'discount' || adjustment === 'loyalty' || adjustment === 'promotion';
    if (isSaving && cents !== null && cents > 0 && !multibuy) {
      // "MEAL DEAL 12.00" may be what it saves, or a product: that adds the amount instead of taking it off.
      skipped.push({ index, cents: 2 * cents, aboveTotal: !totalSeen });
    }
    if (isSaving && cents !== null && cents < 0 && !multibuy) {
      const words = wordsOf(label);
      if (!hasWord(words) && -cents <= AUTO_ROUND_CENTS) {
        addRounding(cents);
        return 0;
      }
      const target = findByDescriptor(lines, descriptor) ?? latestProduct();
      // Nothing is sold for less than nothing: "REWARDS -10.00" after a bag for 0.15 is about the bill.
      const isTooMuch = lines.length > 1 && !!target && -cents > currentCents(target);
      if (afterTotal || isTooMuch || isPartOfBill(lines, row)) {
        lines.push(workLine('bill_discount', hasWord(words) ? words : 'Discount', cents));
        return 0;
      }
    }
    // Below a total that the lines explain, it only tells how that was paid.
    if (adjustment === 'deposit' && cents && cents > 0 && totals.includes(sumOf(lines))) return 0;
    if (adjustment === 'deposit' && cents && (cents < 0 || PAID_AHEAD.test(wordsOf(label)))) {
      lines.push(workLine('bill_discount', wordsOf(label), -Math.abs(cents)));
      return 0;
    }
    const isMeasure = adjustment === 'weight' || adjustment === 'quantity';
    if (afterTotal && !cents && !isMeasure && adjustment !== 'void') return 0;
    if (adjustment !== 'void') {
      change(findByDescriptor(lines, descriptor) ?? latestProduct(), row);
      return 0;
    }
    const next = cents === null ? rows[index + 1] : undefined;
    const voided = next && voidedBy(next.read);
    const named = voided && voidTargetByName(lines, voided.name, voided.cents);
    if (next && named) {
      change(named, { ...row, label: `${label} ${next.text}` });
      return 1;
    }
    if (next && voided && REFUND_HEAD.test(label)) {
      // It was bought another day.
      lines.push(workLine('bill_discount', wordsOf(next.text), -voided.cents));
      return 1;
    }
    const target = voidTargetByName(lines, descriptor, Math.abs(cents ?? 0));
    const isTicket = !target || RETURN.test(target.name);
    if (isTicket && cents && cents > 0 && RETURN.test(label) && hasProductResidue(descriptor)) {
      // Nothing of that name was bought that could come back: it is a ticket there and back.
      addProduct(workLine('product', wordsOf(label), cents));
      return 0;
    }
    if (!target && cents && REFUND.test(label) && hasProductResidue(descriptor)) {
      // It was bought another day.
      lines.push(workLine('bill_discount', wordsOf(label), -Math.abs(cents)));
      return 0;
    }
    change(target ?? lines.findLast((line) => isProduct(line) && isLive(line)), row);
    return 0;
  };

  for (let index = 0; index < rows.length; index += 1) {
    const row = rows[index];
    if (!row) continue;
    const { read, text } = row;
    const name = pendingName;
    pendingName = null;
    const claimed = rounding.get(index);
    if (claimed !== undefined) {
      addRounding(claimed);
      continue;
    }
    switch (read.kind) {
      case 'skip':
        if (name !== null && CODE_WITH_PRICE.test(text)) {
          const amount = trailingAmount(text);
          if (amount && amount.cents > 0) {
            addProduct(workLine('product', name, amount.cents, amount.signed));
            break;
          }
        }
        skipped.push({ index, cents: trailingAmount(text)?.cents ?? 0, aboveTotal: !totalSeen });
        break;
      case 'rounding-label':
        break;
      case 'cashout':
        cashOutCents += read.cents;
        break;
      case 'line':
        if (read.line === 'bill_discount' && !row.given && hasSubtotal && !afterTotal) {
          const cents = { cents: read.cents, negative: read.cents < 0 };
          const discount = modifier('discount', text, cents, { descriptor: read.name });
          change(findByDescriptor(lines, read.name) ?? latestProduct(), discount);
          break;
        }
        lines.push(workLine(read.line, read.name, read.cents, read.signed));
        if (read.line === 'round_off') roundingSeen = true;
        break;
      case 'bare':
        if (lines.length === 0 && merchantHint === null && !DATE_LIKE.test(text)) merchantHint = read.name;
        pendingName = read.name;
        break;
      case 'subtotal':
        subtotalCents = read.cents;
        printed.push(read.cents);
        afterTotal = true;
        break;
      case 'total':
        if (TAX_IN_TOTAL.test(text)) {
          skipped.push({ index, cents: read.cents, aboveTotal: false });
          afterTotal = true;
          break;
        }
        // "COLGATE TOTAL 6.50" may be a product, where a total follows.
        skipped.push({ index, cents: read.cents, aboveTotal: true, printedAs: 'total' });
        totalSeen ||= skippedProduct(text) === null;
        totals.push(read.cents);
        printed.push(read.cents);
        centsAtTotal ??= sumOf(lines);
        if (sumOf(lines) === read.cents) explained = lines.length;
        afterTotal = true;
        break;
      case 'tender':
        if (GIFT_CARD.test(text) && !afterTotal && tenders.length === 0) {
          // Above the total and "AMOUNT DUE" it is bought, not paid with.
          addProduct(workLine('product', wordsOf(text), read.cents));
          break;
        }
        if (!totalSeen) skipped.push({ index, cents: read.cents, aboveTotal: true, printedAs: 'tender' });
        tenders.push(read.cents);
        if (AMOUNT_DUE.test(text)) due.push(read.cents);
        printed.push(read.cents);
        break;
      case 'item':
        addProduct({
          // "UNLEADED 91" stands above "42.31 L @ 189.9 c/L 80.35", and "COTTON NAVY" above "2.5 m @ $12.00/m 30.00".
          ...workLine(
            'product',
            name && BY_OTHER_MEASURE.test(read.name) ? name : read.name,
            read.cents,
            read.signed,
          ),
          ...(read.quantity === null ? givenMeasure(measures?.[index]) : null),
          ...(read.quantity === null
            ? null
            : { quantity: read.quantity, unitCents: read.unitCents, unit: read.unit ?? null }),
        });
        break;
      case 'modifier': {
        if (isNameOfNext(read, rows[index + 1]?.read)) {
          pendingName = wordsOf(text);
          break;
        }
        const extended = name === null ? null : extendedCents(read);
        const isHeading = name === null || (lines.length === 0 && name === merchantHint);
        if (isHeading && measuresNext(read, latestProduct(), rows[index + 1]?.read)) pending.push(read);
        else if (name !== null && extended !== null) {
          const { quantity, unitCents, unit } = read;
          addProduct({ ...workLine('product', name, extended), quantity, unitCents, unit });
        } else index += changeByRow(read, index);
      }
    }
  }

  for (const row of pending) {
    if (!row.cents) continue;
    const size = Math.abs(row.cents);
    const name = cleanName(row.descriptor) || cleanName(row.label) || 'Adjustment';
    lines.push(workLine('product', name, row.adjustment === 'deposit' ? size : -size));
  }
  if (printedCents != null) {
    totals.push(printedCents);
    printed.push(printedCents);
  }
  const billCents = sumOf(lines.slice(0, explained));
  // A larger total below belongs to a bill in parts, some of which can't be read.
  const isBill =
    [...totals, ...tenders].some((cents) => agree(cents, sumOf(lines))) ||
    totals.some((cents) => cents > billCents);
  return {
    // Change, taxes by rate and the card's slip look like products in other languages.
    lines: explained === 0 || isBill ? lines : lines.filter((line, at) => at < explained || !isProduct(line)),
    warnings,
    totals,
    centsAtTotal,
    tenders,
    // A total that may be a product leaves open what the bill came to.
    due: totalSeen || printedCents != null ? [] : due,
    printed,
    skipped,
    cashOutCents,
    subtotalCents,
    merchantHint,
    roundingSeen,
  };
}

/**
 * Rows above the total that have words of payments in them, and are products where only they explain the total, or the
 * payment where no total is printed.
 */
function skippedProducts(
  texts: readonly string[],
  { lines, totals: printed, centsAtTotal, tenders, skipped }: ReturnType<typeof readRows>,
): Products {
  const itemsCents = sumOf(lines);
  const roundOffCents = sumOf(lines.filter(({ line }) => line === 'round_off'));
  if ((printed.length > 0 ? printed : tenders).some((total) => agree(total, itemsCents))) return new Map();
  const candidates = skipped
    .filter(({ aboveTotal }) => aboveTotal)
    .flatMap((row) => {
      const read = skippedProduct(texts[row.index] ?? '');
      return read ? [{ ...row, read }] : [];
    })
    .slice(0, MAX_SUSPECTS);
  const subsets = subsetsBySize(candidates);
  const fittingWith = (otherCents: number) =>
    subsets.find((subset) => {
      // No amount explains itself.
      const others = { total: [...printed], tender: [...tenders] };
      for (const { printedAs, cents } of subset)
        if (printedAs) others[printedAs].splice(others[printedAs].indexOf(cents), 1);
      const sum = subset.reduce((total, { cents }) => total + cents, otherCents);
      const totals = others.total.length > 0 ? others.total : others.tender;
      return totals.some((total) => total === sum || total === sum - roundOffCents);
    });
  const fitting = fittingWith(itemsCents) ?? fittingWith(centsAtTotal ?? itemsCents);
  return new Map(fitting?.map(({ index, read }) => [index, read]));
}

/** For each label of a rounding without an amount: the amount on a row beside it. */
function roundingAmounts(rows: readonly Row[]): Map<number, number> {
  const claimed = new Map<number, number>();
  rows.forEach(({ read }, index) => {
    if (read.kind !== 'rounding-label') return;
    for (const at of [index + 1, index - 1, index + 2, index - 2]) {
      const [, minusBefore, digits = '', minusAfter] = ROUNDING_AMOUNT.exec(rows[at]?.text ?? '') ?? [];
      const cents = money(digits);
      if (claimed.has(at) || !(cents >= 1 && cents <= MAX_ROUND_OFF_CENTS)) continue;
      claimed.set(at, minusBefore || minusAfter ? -cents : cents);
      return;
    }
  });
  return claimed;
}

/** What a row of measures says that its product costs in all. */
function extendedCents({ adjustment, cents, unitCents, impliedCents }: Modifier): number | null {
  if (adjustment !== 'weight' && adjustment !== 'quantity') return null;
  const printed = cents !== null && cents > 0 ? cents : null;
  if (printed !== null && printed !== unitCents) return printed;
  return impliedCents !== null && impliedCents > 0 ? impliedCents : printed;
}

/**
 * "Discount 10% -5.50" after lines that come to 55.00 is about all of them, and not about the last one. The number is not
 * compared: text recognition makes "16%" or "108" of it.
 */
function isPartOfBill(lines: readonly WorkLine[], { label, cents }: Modifier): boolean {
  const size = Math.abs(cents ?? 0);
  const twentieth = sumOf(lines) / 20;
  const parts = Math.max(1, Math.round(size / twentieth));
  return lines.length > 1 && /\d/.test(wordsOf(label)) && Math.abs(parts * twentieth - size) <= 1;
}

/** Some tills print "3 x 2.50" above its product: then it fits the price below and not the one above. */
function measuresNext({ adjustment, impliedCents }: Modifier, above?: WorkLine, below?: RowClass): boolean {
  const isMeasure = adjustment === 'weight' || adjustment === 'quantity';
  const fitsAbove = above?.baseCents === impliedCents && above.quantity === null;
  return isMeasure && !fitsAbove && below?.kind === 'item' && below.cents === impliedCents;
}

/** "REDUCED FAT MILK" above "QTY 2 @ $3.10 EACH 6.20" is no discount. */
const isNameOfNext = ({ adjustment, cents, descriptor }: Modifier, below?: RowClass): boolean =>
  adjustment !== 'void' &&
  cents === null &&
  hasProductResidue(descriptor) &&
  below?.kind === 'modifier' &&
  (below.adjustment === 'weight' || below.adjustment === 'quantity') &&
  below.cents !== null &&
  agree(below.cents, below.impliedCents ?? 0);

/** What the row after a void says was taken back. */
function voidedBy(read: RowClass): { name: string; cents: number } | null {
  if (read.kind === 'item') return read;
  const isCredit = read.kind === 'modifier' && read.adjustment === 'discount' && read.negative && read.cents;
  return isCredit ? { name: read.descriptor, cents: Math.abs(read.cents ?? 0) } : null;
}

const givenMeasure = (measure: Measure | undefined) =>
  measure && {
    quantity: measure.quantity,
    unitCents: measure.unitPrice === null ? null : toCents(measure.unitPrice),
    unit: measure.unit,
  };

/**
 * Text recognition reads "$" as a digit: "$12.50" becomes "812.50". Where most amounts have a sign, those without one
 * are suspects, and the fewest of them are cut that make the lines fit the total.
 */
function repairLeadingDigits(lines: readonly WorkLine[], printed: PrintedAmounts): void {
  const suspects = lines
    .flatMap((line) => {
      const excess = leadingDigitCents(line.baseCents);
      const isMeasured =
        line.quantity !== null ||
        line.unitCents !== null ||
        line.adjustments.some(({ kind }) => kind === 'weight' || kind === 'quantity');
      return line.voided || line.signed || isMeasured || excess === null ? [] : [{ line, excess }];
    })
    .slice(0, MAX_SUSPECTS);
  const priced = lines.filter(({ baseCents }) => baseCents > 0);
  const signedCount = priced.filter(({ signed }) => signed).length;
  if (suspects.length === 0 || signedCount <= priced.length - signedCount) return;

  const itemsCents = sumOf(lines);
  const fitting = subsetsBySize(suspects).find((subset) => {
    const excess = subset.reduce((total, suspect) => total + suspect.excess, 0);
    return resolveTotal(itemsCents - excess, printed) !== null;
  });
  for (const { line, excess } of fitting ?? suspects) {
    line.baseCents -= excess;
    line.signed = true;
  }
}

/** All subsets, the smaller ones first. */
function subsetsBySize<Member>(members: readonly Member[]): Member[][] {
  const subsets = Array.from({ length: 2 ** members.length }, (_, mask) =>
    members.filter((_member, bit) => mask & (1 << bit)),
  );
  return subsets.sort((a, b) => a.length - b.length);
}

function largestTotal(
  { totals, tenders, cashOutCents }: PrintedAmounts,
  due: readonly number[],
  itemsCents: number,
): number | null {
  const paid = tenders.reduce((sum, cents) => sum + cents, 0);
  // Guests or cards shared the bill.
  if (totals.length === 0 && tenders.length > 1 && agree(paid, itemsCents)) return paid;
  const amounts = [...totals, ...due];
  if (amounts.length === 0) return null;
  const largest = Math.max(...amounts);
  // The cash came on top of it.
  if (tenders.includes(largest + cashOutCents)) return largest;
  return largest - cashOutCents > 0 ? largest - cashOutCents : largest;
}

/**
 * Where the word before a total was misread, the total looks like one more product, and so may the payments below it:
 * drops what costs as much as all lines above it, unless another total is printed.
 */
function withoutMisreadTotal(lines: WorkLine[], totals: number[]): WorkLine[] {
  const at = lines.findIndex((_, index) => {
    const cents = sumOf(lines.slice(0, index));
    return (
      index >= 2 &&
      cents > 0 &&
      lines.slice(index).every((below) => isProduct(below) && currentCents(below) === cents) &&
      totals.every((total) => agree(total, cents))
    );
  });
  const misread = lines[at];
  if (!misread) return lines;
  totals.push(currentCents(misread));
  return lines.slice(0, at);
}

/** A card's slip tells a surcharge and a total, but not what was bought. */
const withProducts = ({ lines, totals }: { lines: WorkLine[]; totals: readonly number[] }): WorkLine[] =>
  lines.some(isProduct) || totals.every((total) => agree(total, sumOf(lines))) ? lines : [];

/** Drops rows that were read twice, when the lines fit the total without them. */
function withoutDuplicates(lines: readonly WorkLine[], total: number): WorkLine[] {
  const itemsCents = sumOf(lines);
  const twice = new Set<WorkLine>();
  if (itemsCents > total && !agree(itemsCents, total)) {
    lines.forEach((line, index) => {
      if (twice.has(line)) return;
      const tokens = nameTokens(line.name);
      const again = lines
        .slice(index + 1)
        .find(
          (other) =>
            !twice.has(other) &&
            currentCents(other) === currentCents(line) &&
            sharesToken(tokens, other.name),
        );
      if (again) twice.add(again);
    });
  }
  const kept = lines.filter((line) => !twice.has(line));
  return agree(sumOf(kept), total) ? kept : [...lines];
}

/** Tills round to five cents: a missing cent or two becomes a line of its own. */
function roundOff(lines: WorkLine[], total: number, roundingSeen: boolean): void {
  const difference = total - sumOf(lines);
  const live = lines.filter(isLive);
  const [rounding, ...others] = live.filter(({ line }) => line === 'round_off');
  if (rounding) {
    const isWrongSign = difference !== 0 && difference === -2 * rounding.baseCents;
    if (others.length === 0 && isWrongSign) rounding.baseCents = -rounding.baseCents;
    return;
  }
  const silent = total % 5 === 0 ? SILENT_ROUND_CENTS : 0;
  const limit = roundingSeen ? AUTO_ROUND_CENTS : silent;
  if (difference === 0 || Math.abs(difference) > limit || !live.some(isProduct)) return;
  lines.push(workLine('round_off', 'Round off', difference));
}

/** Tills may print how cash was rounded below a total that is still the exact one. */
function roundedAfter(lines: readonly WorkLine[], total: number): number {
  const rounding = lines
    .filter(({ line }) => line === 'round_off')
    .reduce((sum, line) => sum + line.baseCents, 0);
  return total + rounding === sumOf(lines) ? rounding : 0;
}

const savingsOf = (lines: readonly WorkLine[]): number =>
  lines
    .flatMap(({ adjustments }) => adjustments)
    .reduce((total, { amountCents }) => total + Math.max(0, -amountCents), 0);
