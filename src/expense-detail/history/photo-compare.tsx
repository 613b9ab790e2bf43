/*
 * Shows the receipt photos from before and after a change side by side and opens either one full
 * screen. PhotoCompare obtains signed addresses for the photos that still exist and passes them to
 * the thumbnails; pressing one sends its address back up, which opens the lightbox.
 */
import { useState } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import { signReceiptPhotos } from '@/core/photos/receipt-addresses';
import { useSignedAddresses } from '@/core/photos/signed-addresses';
import { colors, PhotoLightbox, Row, radius, space, Text } from '@/ui';
import { Press } from '@/ui/controls/press';
import type { PhotoPair } from './change-lines';

/** The receipt's photo before and after a change, each to be opened on the whole screen. */
export function PhotoCompare({ pair }: { pair: PhotoPair }) {
  const { before, after, beforeGone, afterGone, removed } = pair;
  // A photo that is gone is passed as null, so its path is not put forward for signing.
  const addresses = useSignedAddresses(signReceiptPhotos, [
    beforeGone ? null : before,
    afterGone ? null : after,
  ]);
  // Holds the address of the photo on show, null while none is. Both thumbnails set it, so one
  // lightbox serves the two.
  const [open, setOpen] = useState<string | null>(null);
  const gone = removed === 'settlement' ? 'Photo removed after settle-up' : 'Photo removed';
  const shared = { onOpen: setOpen, goneText: gone };
  return (
    <View style={{ gap: space[1], marginTop: space[1] }}>
      <Row style={{ gap: space[2] }}>
        {before && <Thumbnail label="Before" url={addresses.get(before)} gone={beforeGone} {...shared} />}
        {after && <Thumbnail label="After" url={addresses.get(after)} gone={afterGone} {...shared} />}
      </Row>
      {removed && (
        <Text variant="caption" color={colors.textMuted}>
          {gone}
        </Text>
      )}
      {open && <PhotoLightbox uri={open} visible onClose={() => setOpen(null)} />}
    </View>
  );
}

type ThumbnailProps = {
  label: 'Before' | 'After';
  /** Absent until the backend has signed it. */
  url: string | undefined;
  gone: boolean;
  goneText: string;
  onOpen: (url: string) => void;
};

/**
 * Can be pressed only once there is an address and the photo still exists; until then the frame
 * and its label hold the place. The older photo is dimmed to set it apart from the newer one.
 */
function Thumbnail({ label, url, gone, goneText, onOpen }: ThumbnailProps) {
  const isNew = label === 'After';
  return (
    <Press
      label={`${label} receipt photo${gone ? `: ${goneText}` : ''}`}
      disabled={gone || !url}
      onPress={() => url && onOpen(url)}
      style={{
        width: 56,
        height: 72,
        justifyContent: 'flex-end',
        overflow: 'hidden',
        borderWidth: 1,
        borderColor: isNew ? colors.text : colors.border,
        borderRadius: radius.sm,
        backgroundColor: colors.sunk,
        opacity: isNew ? 1 : 0.6,
      }}
    >
      {url && !gone && <Image source={{ uri: url }} resizeMode="cover" style={StyleSheet.absoluteFill} />}
      <Text
        variant="caption"
        color={isNew ? colors.text : colors.textMuted}
        style={{ textAlign: 'center', fontSize: 11, lineHeight: 16, backgroundColor: colors.card }}
      >
        {label}
      </Text>
    </Press>
  );
}
