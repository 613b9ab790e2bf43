type MerchantRow = { label: string; domain: string; keywords: readonly string[] };

/** Well-known merchants. The first one whose keyword a text holds wins, so Uber Eats stands before Uber. */
export const MERCHANTS: readonly MerchantRow[] = [
  merchant('Woolworths', 'woolworths.com.au', 'woolworths', 'woolies'),
  merchant('Coles', 'coles.com.au'),
  merchant('ALDI', 'aldi.com.au'),
  // The blank after short names keeps them from matching inside words.
  merchant('IGA', 'iga.com.au', 'iga '),
  merchant('Costco', 'costco.com.au'),
  merchant('Bunnings', 'bunnings.com.au'),
  merchant('Kmart', 'kmart.com.au'),
  merchant('BIG W', 'bigw.com.au', 'big w', 'bigw'),
  merchant('Target', 'target.com.au'),
  merchant('Officeworks', 'officeworks.com.au'),
  merchant('Chemist Warehouse', 'chemistwarehouse.com.au'),
  merchant('Priceline', 'priceline.com.au'),
  merchant('7-Eleven', '7eleven.com.au', '7-eleven', '7 eleven', 'seven eleven'),
  merchant("McDonald's", 'mcdonalds.com.au', 'mcdonald', 'maccas'),
  merchant('KFC', 'kfc.com.au'),
  merchant("Hungry Jack's", 'hungryjacks.com.au', 'hungry jack'),
  merchant("Domino's", 'dominos.com.au', 'domino'),
  merchant('Subway', 'subway.com'),
  merchant('Guzman y Gomez', 'guzmanygomez.com.au', 'guzman', 'gyg'),
  merchant('Uber Eats', 'ubereats.com', 'uber eats', 'ubereats'),
  merchant('Uber', 'uber.com'),
  merchant('DoorDash', 'doordash.com'),
  merchant('Menulog', 'menulog.com.au'),
  merchant('Telstra', 'telstra.com.au'),
  merchant('Optus', 'optus.com.au'),
  merchant('Vodafone', 'vodafone.com.au'),
  merchant('AGL', 'agl.com.au'),
  merchant('Origin Energy', 'originenergy.com.au', 'origin'),
  merchant('EnergyAustralia', 'energyaustralia.com.au', 'energyaustralia', 'energy australia'),
  merchant('Red Energy', 'redenergy.com.au'),
  merchant('Sydney Water', 'sydneywater.com.au'),
  merchant('Aussie Broadband', 'aussiebroadband.com.au'),
  merchant('TPG', 'tpg.com.au'),
  merchant('Belong', 'belong.com.au'),
  merchant('IKEA', 'ikea.com'),
  merchant('JB Hi-Fi', 'jbhifi.com.au', 'jb hi-fi', 'jb hifi', 'jbhifi'),
  merchant('Harvey Norman', 'harveynorman.com.au'),
  merchant('The Good Guys', 'thegoodguys.com.au', 'the good guys', 'good guys'),
  merchant('Amazon', 'amazon.com.au'),
  merchant('Ampol', 'ampol.com.au'),
  merchant('BP', 'bp.com', 'bp '),
  merchant('Shell', 'shell.com.au'),
  merchant('Caltex', 'caltex.com.au'),
  merchant('Netflix', 'netflix.com'),
  merchant('Spotify', 'spotify.com'),
  merchant("Dan Murphy's", 'danmurphys.com.au', 'dan murphy'),
  merchant('BWS', 'bws.com.au'),
  merchant('Liquorland', 'liquorland.com.au'),
];

type Texts = readonly (string | null | undefined)[];

/** The merchant that the texts name, with the address of its logo. */
export function matchMerchant(...texts: Texts): { label: string; logoUrl: string } | null {
  const found = findMerchant(texts);
  if (!found) return null;
  return {
    label: found.label,
    logoUrl: `https://www.google.com/s2/favicons?domain=${found.domain}&sz=64`,
  };
}

/** Every way to write the merchant that the texts name, for searching; empty when they name none. */
export function merchantWords(...texts: Texts): string {
  const found = findMerchant(texts);
  return found ? [found.label, ...found.keywords].join(' ') : '';
}

/** Without apostrophes and accents typed for them, and with blanks for dashes and full stops. */
export function plainPunctuation(text: string): string {
  return text.replace(/['’´`]/g, '').replace(/[-–.]/g, ' ');
}

const SMALL_WORDS: ReadonlySet<string> = new Set([
  'a',
  'and',
  'at',
  'for',
  'in',
  'of',
  'on',
  'or',
  'the',
  'to',
  'with',
]);

/** The vendor as a title: a merchant in its own spelling, else with capital first letters; null for a blank one. */
export function tidyVendor(vendor: string | null | undefined): string | null {
  const text = (vendor ?? '').trim().replace(/\s+/g, ' ');
  if (!text) return null;
  const found = findMerchant([text]);
  if (found && lettersAndDigits(found.label) === lettersAndDigits(text)) return found.label;
  return text.split(' ').map(titleWord).join(' ');
}

function titleWord(word: string, index: number): string {
  if (/[A-Z]/.test(word) || !/[a-z]/.test(word)) return word;
  if (index > 0 && SMALL_WORDS.has(word)) return word;
  return word.replace(/^./u, (first) => first.toUpperCase());
}

function findMerchant(texts: Texts): MerchantRow | undefined {
  const text = texts.filter(Boolean).join(' ').toLowerCase();
  if (!text) return undefined;
  const plain = plainPunctuation(text);
  const forms = plain === text ? [text] : [text, plain];
  return MERCHANTS.find(({ keywords }) =>
    keywords.some((keyword) => forms.some((form) => form.includes(keyword))),
  );
}

function lettersAndDigits(text: string): string {
  return text.toLowerCase().replace(/[^a-z0-9]/g, '');
}

/** Without keywords of its own, a merchant is known by its name. */
function merchant(label: string, domain: string, ...keywords: string[]): MerchantRow {
  return { label, domain, keywords: keywords.length > 0 ? keywords : [label.toLowerCase()] };
}
