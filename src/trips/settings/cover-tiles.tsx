/*
 * Draws the trip covers as one row of radio tiles and reports the key of the tile that is pressed.
 * It keeps no choice of its own: the caller passes the cover back in, and outline and wash follow
 * from that. Pressing the chosen tile reports its key again.
 */
import { colors, control, iconSize, Row, radius, space } from '@/ui';
import { Press } from '@/ui/controls/press';
import { TRIP_COVER_ART, tripCoverKey } from '@/ui/icons/cover-art';
import { TripCover } from '@/ui/icons/trip-cover';
import { TRIP_COVERS } from '../model/trip-rules';

export function CoverTiles({ cover, onChange }: { cover: string; onChange: (cover: string) => void }) {
  // The cover comes in as a plain string, so tripCoverKey turns it into a key that can be compared
  // with the tiles. The result only marks a tile; the caller's value stays as it is until one is
  // pressed.
  const chosen = tripCoverKey(cover);
  return (
    <Row
      role="radiogroup"
      aria-label="Cover"
      style={{ justifyContent: 'space-between', gap: space[1], marginBottom: space[6] }}
    >
      {TRIP_COVERS.map((key) => {
        const selected = key === chosen;
        return (
          <Press
            key={key}
            role="radio"
            label={TRIP_COVER_ART[key].name}
            selected={selected}
            onPress={() => onChange(key)}
            style={{
              width: control.target,
              flexShrink: 1,
              height: control.target,
              alignItems: 'center',
              justifyContent: 'center',
              borderWidth: 1,
              borderRadius: radius.sm,
              borderColor: selected ? colors.tripAccent : colors.border,
              backgroundColor: selected ? colors.tripWash : colors.card,
            }}
            pressedStyle={{ opacity: 0.7 }}
          >
            <TripCover cover={key} size={iconSize.lg} color={colors.tripDeep} />
          </Press>
        );
      })}
    </Row>
  );
}
