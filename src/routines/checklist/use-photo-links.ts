import { useEffect, useState } from 'react';
import { signedChecklistPhotos } from './checklist-data';

/** The addresses of some photos. Each new load of the data also renews those that are about to end. */
export function usePhotoLinks(paths: readonly string[], data: unknown): ReadonlyMap<string, string> {
  const [links, setLinks] = useState<ReadonlyMap<string, string>>(new Map());
  const key = [...new Set(paths)].sort().join('\n');
  // biome-ignore lint/correctness/useExhaustiveDependencies: a load anew is the moment to look at their age
  useEffect(() => {
    if (!key) return;
    let current = true;
    void signedChecklistPhotos(key.split('\n')).then((signed) => {
      if (current && signed.size) setLinks(signed);
    });
    return () => {
      current = false;
    };
  }, [key, data]);
  return links;
}
