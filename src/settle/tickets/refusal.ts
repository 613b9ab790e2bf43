import { rilvaWall } from '@/core/diagnostics/trail';
import { codeOf, failureWords, isRefusal } from '@/core/problems';
import { transferRefusal } from '@/money/transfer-refusal';

const PART_OUT_OF_RANGE = 'WV010';

/** The sentence for a refusal, which is also noted as a dead end; the form for a part keeps within its range itself. */
export function refusalOf(error: unknown): string | null {
  const text =
    transferRefusal(error as Error | null) ?? (isRefusal(error) ? failureWords(error, '') || null : null);
  if (text && codeOf(error) !== PART_OUT_OF_RANGE && !text.includes('more than $0')) rilvaWall(text);
  return text;
}
