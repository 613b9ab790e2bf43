/*
 * Draws the sheet on which a trip is joined by code. Typing and scanning both end in the enter
 * function of useTripJoin, which looks the trip up and returns the preview, the error and the
 * state of the button; the sheet itself only keeps whether the camera is open. The keyboard's go
 * key and the button call the same join.
 */
import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { Keyboard, View } from 'react-native';
import { previewAsGroup, type TripInvitePreview } from '@/core/invitations/group-previews';
import { plural } from '@/money/text';
import { goBackOr } from '@/shell/navigation/leave';
import {
  AvatarStack,
  Button,
  Card,
  colors,
  Input,
  Row,
  Screen,
  SheetHeader,
  space,
  Text,
  tabular,
  type,
} from '@/ui';
import { nameLines } from '@/ui/base/font-scale';
import { CoverTile } from '../model/trip-card';
import { tripPlaceAndDates } from '../model/trip-rules';
import { InviteScanner } from './invite-scanner';
import { useTripJoin } from './use-trip-join';

/**
 * Limits the faces, not the count beside them, which comes from member_count: a trip of 12 shows
 * at most five faces and still counts 12.
 */
const FACES = 5;

/** Joins a trip by its code: typed, pasted with its link, or scanned. */
export function TripJoin() {
  const { code } = useLocalSearchParams();
  // A route parameter may be missing or, when repeated, an array; only a single string is taken as
  // the starting code.
  const trip = useTripJoin(typeof code === 'string' ? code : undefined);
  const [scanning, setScanning] = useState(false);
  // Without a preview this falls to "Join trip", so the label changes only once the trip is known
  // to be theirs already.
  const step = trip.preview?.is_member ? 'Open trip' : 'Join trip';
  return (
    <Screen fit style={{ gap: space[3] }}>
      <SheetHeader title="Join trip" onClose={() => goBackOr('/travel')} />
      <Input
        accessibilityLabel="Trip code"
        placeholder="Trip code"
        value={trip.text}
        onChangeText={(text) => trip.enter(text)}
        error={trip.error}
        autoFocus
        autoCapitalize="characters"
        autoCorrect={false}
        autoComplete="off"
        returnKeyType="go"
        onSubmitEditing={() => void trip.join()}
        containerStyle={{ marginBottom: 0 }}
        style={[type.title2, tabular, { textAlign: 'center', letterSpacing: 4 }]}
      />
      {scanning && (
        <InviteScanner
          onCode={(scanned) => {
            // Takes the scanner off the sheet, which also readies a fresh one for the next time it
            // is opened.
            setScanning(false);
            // The second argument marks the code as scanned, and the join is then reported as 'qr'
            // instead of 'code'. Typing leaves it out.
            trip.enter(scanned, true);
          }}
        />
      )}
      {trip.preview && <Preview preview={trip.preview} />}
      <Button
        title={step}
        spoken={trip.preview ? `${step} ${trip.preview.name}` : step}
        icon="ticket-outline"
        disabled={!trip.canPress}
        loading={trip.busy}
        onPress={() => void trip.join()}
      />
      <Button
        title={scanning ? 'Close camera' : 'Scan QR code'}
        icon={scanning ? 'close' : 'qr-code-outline'}
        variant="ghost"
        onPress={() => {
          // The field takes the focus on opening, so the keyboard may be up and would cover the
          // camera.
          Keyboard.dismiss();
          setScanning(!scanning);
        }}
      />
    </Screen>
  );
}

/**
 * Shows what is being joined before the button is pressed. Parts without content are left out: no
 * line without a place or dates, no row of faces without members.
 */
function Preview({ preview }: { preview: TripInvitePreview }) {
  const line = tripPlaceAndDates(previewAsGroup(preview));
  // Cut before it is mapped, so only the faces that are shown are converted. A member with an
  // empty name appears as "Someone".
  const people = preview.members
    .slice(0, FACES)
    .map(({ name, avatar_url }) => ({ name: name || 'Someone', avatarUrl: avatar_url }));
  return (
    <Card
      pad="compact"
      style={{ flexDirection: 'row', alignItems: 'center', gap: space[4], marginBottom: 0 }}
    >
      <CoverTile cover={preview.settings.cover} />
      <View style={{ flex: 1, minWidth: 0, gap: space[1] }}>
        <Text variant="title3" numberOfLines={nameLines()}>
          {preview.name}
        </Text>
        {line !== '' && (
          <Text variant="caption" color={colors.textMuted} numberOfLines={nameLines()}>
            {line}
          </Text>
        )}
        {people.length > 0 && (
          <Row style={{ flexWrap: 'wrap', columnGap: space[2] }}>
            <AvatarStack people={people} size="sm" nameOnLongPress />
            <Text
              variant="caption"
              color={colors.textMuted}
              numberOfLines={nameLines()}
              style={{ flexShrink: 1 }}
            >
              {plural(preview.member_count, 'person', 'people')}
            </Text>
          </Row>
        )}
      </View>
    </Card>
  );
}
