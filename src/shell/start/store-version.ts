// What tells whether the store has a newer version of the app than this phone.

/** 1 when the first version is newer, -1 when the second is, 0 when they are equal, null when one can't be read. */
export function compareVersions(first: string, second: string): 1 | -1 | 0 | null {
  const a = versionNumbers(first);
  const b = versionNumbers(second);
  if (!a || !b) return null;
  for (let i = 0; i < Math.max(a.length, b.length); i++) {
    const difference = (a[i] ?? 0) - (b[i] ?? 0);
    if (difference) return difference > 0 ? 1 : -1;
  }
  return 0;
}

/** Without the suffix of a test version or a build. */
function versionNumbers(text: string): number[] | null {
  const [numbers = ''] = text.trim().split(/[-+]/, 1);
  return /^\d+(\.\d+)*$/.test(numbers) ? numbers.split('.').map(Number) : null;
}

export function shouldOfferStoreVersion({
  storeVersion,
  installedVersion,
  skippedVersion,
}: Partial<Record<'storeVersion' | 'installedVersion' | 'skippedVersion', string | null>>): boolean {
  if (!storeVersion || !installedVersion) return false;
  if (compareVersions(storeVersion, installedVersion) !== 1) return false;
  return skippedVersion?.trim() !== storeVersion.trim();
}

/** The version in the store's answer to a look-up. */
export function storeVersionFromLookup(answer: unknown): string | null {
  const { results } = (answer ?? {}) as { results?: unknown };
  const version = Array.isArray(results) ? (results[0] as { version?: unknown } | null)?.version : null;
  return (typeof version === 'string' && version.trim()) || null;
}
