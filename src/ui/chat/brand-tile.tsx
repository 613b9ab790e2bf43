import { colors } from '../base/tokens';
import { HoviIconTile } from '../icons/icon-tile';

/** The face of the app itself. */
export function BrandTile({ size }: { size: number }) {
  return (
    <HoviIconTile icon="hovi-brand" size={size} background={colors.accent} tint={colors.onAccent} active />
  );
}
