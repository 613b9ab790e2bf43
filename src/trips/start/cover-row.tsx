/*
 * Draws the covers as a row of small radio buttons, where the chosen one swaps its colours: its
 * ground takes the shade that the other drawings have. The choice lives with the caller, which
 * gets the key of a newly pressed cover and passes it back in as value.
 */
import { hapticSelect } from '@/platform/haptics';
import { colors, control, Row, radius } from '@/ui';
import { Press } from '@/ui/controls/press';
import { TRIP_COVER_ART, type TripCoverKey } from '@/ui/icons/cover-art';
import { TripCover } from '@/ui/icons/trip-cover';
import { TRIP_COVERS } from '../model/trip-rules';

/**
 * Takes a key and not any stored string, since value is compared with the covers as it is; one
 * that matched none would leave no button selected.
 */
type CoverRowProps = { value: TripCoverKey; onChange: (cover: TripCoverKey) => void };

/** The eight covers side by side. */
export const CoverRow = ({ value, onChange }: CoverRowProps) => (
  <Row role="radiogroup" aria-label="Cover" style={{ justifyContent: 'space-between' }}>
    {TRIP_COVERS.map((cover) => {
      const selected = cover === value;
      return (
        <Press
          key={cover}
          role="radio"
          label={TRIP_COVER_ART[cover].name}
          selected={selected}
          reach={4}
          onPress={() => {
            // Returns before the haptic, so pressing the chosen cover neither ticks nor reports a
            // change.
            if (selected) return;
            hapticSelect();
            onChange(cover);
          }}
          style={{
            width: control.chip,
            flexShrink: 1,
            height: control.chip,
            alignItems: 'center',
            justifyContent: 'center',
            borderRadius: radius.sm,
            backgroundColor: selected ? colors.tripDeep : colors.card,
          }}
          pressedStyle={{ opacity: 0.7 }}
        >
          <TripCover cover={cover} size={20} color={selected ? colors.onInk : colors.tripDeep} />
        </Press>
      );
    })}
  </Row>
);
