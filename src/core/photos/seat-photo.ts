/** A member's photo inside one group: its signed address and colour. */
export type SeatPhoto = { url: string | null; color: string | null };
export type WithSeatPhoto = { seat_photo_url?: string | null; seat_photo_color?: string | null };
