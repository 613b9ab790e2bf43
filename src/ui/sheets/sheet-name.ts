import { createContext, useContext, useEffect } from 'react';

/** Set by a frame that stands for the phone's own sheet: it is called what its header says. */
export const SheetNameContext = createContext<((name: string | null) => void) | null>(null);

/** Names the sheet around the caller after its title, for screen readers. */
export function useSheetName(title: string | undefined): void {
  const setName = useContext(SheetNameContext);
  useEffect(() => {
    if (!setName || !title) return;
    setName(title);
    return () => setName(null);
  }, [setName, title]);
}
