import { router } from 'expo-router';
import { View } from 'react-native';
import { Extrapolation, interpolate, type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import { memberPhoto } from '@/core/groups/member-faces';
import { housemateName } from '@/core/groups/people';
import type { GroupMemberRecord, GroupRecord } from '@/core/records';
import { onBandOf } from '@/shell/tabs/section-band';
import { TopZone } from '@/shell/tabs/section-page';
import { AvatarStack, avatarSize, Button, control, PAGE_PAD, radius, space, Text } from '@/ui';
import { alpha } from '@/ui/base/palette';
import { Press } from '@/ui/controls/press';
import { PARALLAX } from '../map/map-behind';
import { lacksAddress } from '../map/static-map';
import { MAP_REVEAL } from './map-layer';

const FACES = 4;

type HouseHeadProps = {
  house: GroupRecord;
  members: readonly GroupMemberRecord[];
  scrollY: SharedValue<number>;
};

/** Where and what the house is, and who lives in it. */
export function HouseHead({ house, members, scrollY }: HouseHeadProps) {
  const band = onBandOf('house');
  const drift = useAnimatedStyle(() => ({
    transform: [{ translateY: scrollY.value * (1 - PARALLAX) }],
    opacity: interpolate(scrollY.value, [0, MAP_REVEAL], [1, 0], Extrapolation.CLAMP),
  }));
  return (
    <TopZone style={[{ alignItems: 'center', paddingHorizontal: PAGE_PAD, gap: space[1] }, drift]}>
      {house.addr_suburb && (
        <Text variant="caption" color={band.muted} numberOfLines={1}>
          {house.addr_suburb}
        </Text>
      )}
      <Text
        variant="title1"
        color={band.text}
        numberOfLines={1}
        adjustsFontSizeToFit
        minimumFontScale={0.6}
        accessibilityRole="header"
        style={{ textAlign: 'center' }}
      >
        {house.name}
      </Text>
      <MembersButton members={members} ink={band.text} />
      {lacksAddress(house) && (
        <Button
          title="Set address"
          variant="secondary"
          small
          onDeep={band.deep}
          onPress={() => router.push('/house-address')}
          style={{ marginTop: space[1] }}
        />
      )}
    </TopZone>
  );
}

function MembersButton({ members, ink }: { members: readonly GroupMemberRecord[]; ink: string }) {
  const count = members.length;
  const more = count - FACES;
  return (
    <Press
      label={`Members, ${count} ${count === 1 ? 'person' : 'people'} in the house`}
      onPress={() => router.push('/housemates')}
      style={{ flexDirection: 'row', alignItems: 'center', minHeight: control.target, marginTop: space[1] }}
      pressedStyle={{ opacity: 0.6 }}
    >
      <AvatarStack
        people={members.slice(0, FACES).map((member) => ({
          name: housemateName(member),
          avatarUrl: memberPhoto(member),
        }))}
      />
      {more > 0 && (
        <View
          style={{
            height: avatarSize.md,
            minWidth: avatarSize.md,
            marginLeft: -space[2],
            paddingHorizontal: space[1],
            borderRadius: radius.full,
            backgroundColor: alpha(ink, 0.2),
            alignItems: 'center',
            justifyContent: 'center',
          }}
        >
          <Text variant="bodyStrong" color={ink}>
            +{more}
          </Text>
        </View>
      )}
    </Press>
  );
}
