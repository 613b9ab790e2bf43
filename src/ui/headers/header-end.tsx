/** A place beside a header's buttons for what a browser's page needs besides; on phones it stays empty. */
export const HeaderEnd = () => null;

/** That place in the header of the screen that a part of it belongs to; null where the screen has none. */
export const useHeaderEnd = (_part: { current: unknown }): Element | null => null;
