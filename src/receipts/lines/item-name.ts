/** Printed receipts shorten what they sell; these are words for the shortest of them. */
const ABBREVIATIONS: Readonly<Record<string, string>> = {
  CHKN: 'Chicken',
  CHOC: 'Chocolate',
  BRST: 'Breast',
  PKT: 'Packet',
  BTL: 'Bottle',
  LGE: 'Large',
  SML: 'Small',
  LLDALE: 'Lilydale',
};

const SMALL_WORDS = new Set(['a', 'and', 'for', 'in', 'of', 'on', 'or', 'the', 'to', 'with']);

const PRICE_BASIS = /(?:\s+(?:per\s?kg|1\s?each|each)|\s*\/kg)$/i;
const SIZE =
  /(^|\s)(\d+(?:\.\d+)?)\s?(grams|gram|gm|g|kg|ml|litres|litre|liters|liter|ltr|lt|l|pk|pack)(?=\s|$)/gi;

/** An item's name as people write it: "CHKN BRST 500G PER KG" → "Chicken Breast 500g". */
export function formatItemName(name: string): string {
  let text = name.replace(/\s+/g, ' ').trim();
  for (let shorter = text.replace(PRICE_BASIS, ''); shorter.trim() && shorter !== text; ) {
    text = shorter;
    shorter = text.replace(PRICE_BASIS, '');
  }
  return text
    .replace(SIZE, (_, before: string, size: string, word: string) => before + size + sizeWord(word))
    .split(' ')
    .map(tidyWord)
    .join(' ');
}

/**
 * A name without the count that is told beside it: "2 BEER", "BEER x 2" → "BEER", "1 6 NUGGETS" → "6 NUGGETS". "2 L MILK"
 * begins with a size.
 */
export function withoutCount(printed: string, count: number | null): string {
  const name = printed.replace(new RegExp(`\\s+[x×]\\s*${count}$`, 'i'), '');
  const [ahead = '', digits] = /^(\d+)\s+(?=\p{L}|(?<=^1\s)\d+\s\p{L})/u.exec(name) ?? [];
  return Number(digits) === count && name.search(SIZE) !== 0 ? name.slice(ahead.length) : name;
}

function sizeWord(word: string): string {
  const lower = word.toLowerCase();
  if (lower === 'kg' || lower === 'ml') return lower;
  if (lower.startsWith('p')) return ' pack';
  return lower.startsWith('l') ? 'L' : 'g';
}

function tidyWord(word: string, index: number): string {
  if (Object.hasOwn(ABBREVIATIONS, word)) return ABBREVIATIONS[word] ?? word;
  if (/\p{Ll}/u.test(word) || !/\p{Lu}/u.test(word) || /\d/.test(word)) return word;
  if (index > 0 && SMALL_WORDS.has(word.toLowerCase())) return word.toLowerCase();
  return word
    .split(/([/-])/)
    .map((piece) =>
      // Capitals without a vowel are initials: BBQ, XL.
      piece.length < 2 || /[AEIOUY]/.test(piece) ? piece.slice(0, 1) + piece.slice(1).toLowerCase() : piece,
    )
    .join('');
}
