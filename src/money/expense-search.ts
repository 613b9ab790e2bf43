/*
 * Finds expenses by typed words: it builds one lowercase text per expense and looks for each token
 * as a substring of it. Typed words, expense texts and payer names all pass through searchable, so
 * both sides are normalised alike. Date words are shared between expenses of the same day, and the
 * finished text is kept per expense object.
 */
import { addDays, todayStr, WEEKDAYS, weekdayOf } from './dates';
import { merchantWords, plainPunctuation } from './merchants';
import { formatMoney } from './money';
import { MONTHS } from './month-names';
import type { ExpenseRecord } from './records';

/** What an expense is searched for: every token has to occur in it. */
export function searchTokens(typed: string): string[] {
  return searchable(typed).split(/\s+/).filter(Boolean);
}

/** "2024-03-05 5 march mar tuesday tue 5/3 5 march yesterday" */
export function dateWords(day: string, today = todayStr()): string {
  // A time without a zone is read as local, so getDate and getMonth return the day as written. A
  // bare date would be read as UTC and could come out a day early.
  const date = new Date(`${day}T12:00:00`);
  const number = date.getDate();
  const month = (MONTHS[date.getMonth()] ?? '').toLowerCase();
  const weekday = (WEEKDAYS[weekdayOf(day)] ?? '').toLowerCase();
  const words = [
    day,
    number,
    month,
    month.slice(0, 3),
    weekday,
    weekday.slice(0, 3),
    `${number}/${date.getMonth() + 1}`,
    `${number} ${month}`,
  ];
  if (day === today) words.push('today');
  if (day === addDays(today, -1)) words.push('yesterday');
  return words.join(' ');
}

type SearchedExpense = Pick<
  ExpenseRecord,
  'description' | 'vendor' | 'paid_by' | 'amount' | 'expense_date' | 'expense_items'
>;

export function matchesSearch(
  expense: SearchedExpense,
  tokens: readonly string[],
  context: { nameOf: (userId: string) => string; currency: string; today?: string },
): boolean {
  if (tokens.length === 0) return true;
  const today = context.today ?? todayStr();
  // The payer's name is added outside the kept text, whose validity check covers only currency and
  // day, so a changed name takes effect at once.
  const text = `${ownText(expense, context.currency, today)} ${searchable(context.nameOf(expense.paid_by))}`;
  return tokens.every((token) => text.includes(token));
}

let dayWords = { today: '', words: new Map<string, string>() };

/** Thousands of expenses share a few hundred days. */
function knownDateWords(day: string, today: string): string {
  // A new day drops all kept words, since "today" and "yesterday" now belong to other dates.
  if (dayWords.today !== today) dayWords = { today, words: new Map() };
  const words = dayWords.words.get(day) ?? dateWords(day, today);
  dayWords.words.set(day, words);
  return words;
}

/**
 * Keyed by object identity: a changed expense has to arrive as a new object, or its old text is
 * searched. Weak keys let a text go together with its expense.
 */
const ownTexts = new WeakMap<SearchedExpense, { currency: string; today: string; text: string }>();

/** Kept per expense: a feed of thousands is searched again at every keystroke. */
function ownText(expense: SearchedExpense, currency: string, today: string): string {
  const known = ownTexts.get(expense);
  if (known?.currency === currency && known.today === today) return known.text;
  const text = searchable(
    [
      expense.description,
      expense.vendor ?? '',
      ...(expense.expense_items ?? []).map((item) => item.name),
      merchantWords(expense.vendor, expense.description),
      formatMoney(expense.amount, currency),
      knownDateWords(expense.expense_date, today),
    ].join(' '),
  );
  ownTexts.set(expense, { currency, today, text });
  return text;
}

function searchable(text: string): string {
  return plainPunctuation(text.toLowerCase());
}
