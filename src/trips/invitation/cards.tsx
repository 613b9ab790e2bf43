/*
 * Draws a trip's ticket in three sizes: the full ticket, the slim card on the sign-in page and a
 * tinted card. All of them take a `TripTicket`, get their wording from `ticket-words` and share
 * `TripTile` for the cover. Each card is one accessible element with a label put together from the
 * same words that it shows, so a change to the visible text usually needs one in the label too.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { castShadow, MUTED, T, WHITE } from '@/first-run/story-kit';
import { DashedRule } from '@/ui';
import { DEFAULT_TRIP_COVER } from '@/ui/icons/cover-art';
import { TripCover } from '@/ui/icons/trip-cover';
import { FaceStack } from './faces';
import { FOREST, TRIP_WASH } from './looks';
import type { TripTicket } from './ticket';
import { cardLine, ticketDates, whoIsIn } from './ticket-words';

/**
 * Corner and icon follow from the size: at 48 the radius is 14 and the icon 24, at 36 they are 10
 * and 18. A trip without a cover gets the default one.
 */
const TripTile = ({ cover, size }: { cover: string | null; size: number }) => (
  <View
    style={{
      width: size,
      height: size,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: Math.round(size * 0.29),
      backgroundColor: FOREST,
    }}
  >
    <TripCover cover={cover ?? DEFAULT_TRIP_COVER} size={Math.round(size / 2)} color={WHITE} />
  </View>
);

type TicketCardProps = {
  ticket: TripTicket;
  /** In place of the ticket's own. */
  faces?: ReactNode;
  /** In place of who is in. */
  line?: string;
  /**
   * Drawn below the row of faces, inside the ticket but outside its padding, so they bring their
   * own spacing.
   */
  children?: ReactNode;
};

/** The trip as a ticket: what and when above the tear line, who below it. */
export function TicketCard({ ticket, faces, line = whoIsIn(ticket), children }: TicketCardProps) {
  // Null when the ticket has no readable start. The row of dates is then left out, and
  // `filter(Boolean)` drops it from the label, so that no stray full stop is read.
  const dates = ticketDates(ticket.start, ticket.end);
  return (
    <View
      accessible
      aria-label={[ticket.name, dates, line].filter(Boolean).join('. ')}
      style={[styles.ticket, castShadow(0.26, 20, 16)]}
    >
      <View style={[styles.row, { padding: 18 }]}>
        <TripTile cover={ticket.cover} size={48} />
        <View style={styles.words}>
          <T size={18} line={22} weight="700" numberOfLines={2}>
            {ticket.name}
          </T>
          {dates && (
            <T size={13} line={18} color={MUTED}>
              {dates}
            </T>
          )}
        </View>
      </View>
      <View style={{ marginHorizontal: 18 }}>
        <DashedRule thickness={2} color="rgba(22,23,28,0.12)" />
      </View>
      <View style={[styles.row, { gap: 10, paddingHorizontal: 18, paddingTop: 14, paddingBottom: 16 }]}>
        {faces ?? <FaceStack ticket={ticket} size={30} />}
        <T size={13} line={18} numberOfLines={2} style={styles.words}>
          {line}
        </T>
      </View>
      {children}
    </View>
  );
}

/** On the sign-in page: what the account is for. */
export const JoiningCard = ({ ticket }: { ticket: TripTicket }) => (
  <View
    accessible
    aria-label={`You’re joining ${ticket.name}. ${whoIsIn(ticket)}`}
    style={[styles.row, styles.joining, castShadow(0.22, 16, 12)]}
  >
    <TripTile cover={ticket.cover} size={44} />
    <View style={styles.words}>
      <T size={12} line={16} color={MUTED}>
        You’re joining
      </T>
      <T size={15} line={20} weight="700" numberOfLines={1}>
        {ticket.name}
      </T>
    </View>
    <FaceStack ticket={ticket} size={26} />
  </View>
);

/**
 * Unlike the ticket it has no faces, so the people appear only in the line of text.
 */
export function TripWashCard({ ticket }: { ticket: TripTicket }) {
  // An empty string when neither dates nor people are known; the second row is then not drawn and
  // the label is the name alone.
  const line = cardLine(ticket);
  return (
    <View
      accessible
      aria-label={[ticket.name, line].filter(Boolean).join('. ')}
      style={[styles.row, styles.wash]}
    >
      <TripTile cover={ticket.cover} size={36} />
      <View style={styles.words}>
        <T size={14} line={19} weight="600" color={FOREST} numberOfLines={1}>
          {ticket.name}
        </T>
        {line !== '' && (
          <T size={12} line={16} color={FOREST} numberOfLines={2}>
            {line}
          </T>
        )}
      </View>
    </View>
  );
}

/**
 * `words` takes the width that tile and faces leave over. Its `minWidth: 0` matters in browsers,
 * where a flex child otherwise doesn't shrink below its content and a long name would push its
 * neighbours out.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  words: { flex: 1, minWidth: 0 },
  ticket: { borderRadius: 22, backgroundColor: WHITE },
  joining: { padding: 14, borderRadius: 20, backgroundColor: WHITE },
  wash: { paddingVertical: 12, paddingHorizontal: 14, borderRadius: 16, backgroundColor: TRIP_WASH },
});
