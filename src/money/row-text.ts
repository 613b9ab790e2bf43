import { shortDate } from './dates';
import { tidyVendor } from './merchants';

type Text = string | null | undefined;

/** An expense is called by its vendor, else by its description. */
export function expenseTitle(description: Text, vendor: Text, fallback: string): string {
  return tidyVendor(vendor) ?? (description?.trim() || fallback);
}

/** The description to speak after the title; null when the title already says it. */
export function spokenDescription(description: Text, vendor: Text): string | null {
  const title = tidyVendor(vendor)?.toLowerCase();
  const text = description?.trim();
  if (!title || !text) return null;
  const repeatsTitle = [text, tidyVendor(text)].some((form) => form?.toLowerCase() === title);
  return repeatsTitle ? null : text;
}

/** "5 Mar", with the year when it is not the present one. */
export function rowDate(day: string, now = new Date()): string {
  const year = day.slice(0, 4);
  return Number(year) === now.getFullYear() ? shortDate(day) : `${shortDate(day)} ${year}`;
}

/** A chip's text, led by its label where it does not already begin with it. */
export function metaA11yLabel({ label, text }: { label: string; text: string }): string {
  const prefix = label.trim();
  const said = !prefix || text.toLowerCase().startsWith(`${prefix.toLowerCase()} `);
  return said ? text : `${prefix} ${text}`;
}
