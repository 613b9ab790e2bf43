import type * as phone from './clipboard';

/**
 * Throws where the browser didn't let it, as some do once an answer has been waited for. The clipboard kit would say that
 * it is copied.
 */
export const copyText: typeof phone.copyText = async (text) => {
  try {
    await navigator.clipboard.writeText(text);
  } catch {
    if (!copySelected(text)) throw new Error('The browser refused to copy.');
  }
  return true;
};

/** The older way, the only one for a page without https. */
function copySelected(text: string): boolean {
  const field = document.createElement('textarea');
  field.value = text;
  document.body.append(field);
  field.select();
  const copied = document.execCommand('copy');
  field.remove();
  return copied;
}
