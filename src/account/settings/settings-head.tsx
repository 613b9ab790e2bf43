import { router } from 'expo-router';
import { View } from 'react-native';
import type { ProfileRecord } from '@/core/records';
import { useSession } from '@/core/session/session-provider';
import { monthOnPhone } from '@/money/dates';
import { onBandOf } from '@/shell/tabs/section-band';
import { TopZone } from '@/shell/tabs/section-page';
import { Avatar, PAGE_PAD, space, Text } from '@/ui';
import { Press } from '@/ui/controls/press';

const HEIGHT = 112;

/** Whose settings these are; a press leads to the profile. */
export function SettingsHead() {
  const { profile } = useSession();
  const band = onBandOf('settings');
  const caption = captionOf(profile);
  return (
    <TopZone style={{ height: HEIGHT, justifyContent: 'flex-start', paddingHorizontal: PAGE_PAD }}>
      <Press
        label="Your profile"
        onPress={() => router.push('/profile')}
        style={{ flexDirection: 'row', alignItems: 'center', gap: space[4], paddingVertical: space[2] }}
        pressedStyle={{ opacity: 0.6 }}
      >
        <Avatar size="lg" name={profile?.name || 'Hovi'} imageUrl={profile?.avatar_url} />
        <View style={{ flex: 1 }}>
          <Text
            variant="title2"
            color={band.text}
            numberOfLines={1}
            adjustsFontSizeToFit
            minimumFontScale={0.6}
          >
            {profile?.name || 'Your account'}
          </Text>
          {caption !== '' && (
            <Text
              variant="caption"
              color={band.muted}
              numberOfLines={1}
              adjustsFontSizeToFit
              minimumFontScale={0.6}
            >
              {caption}
            </Text>
          )}
        </View>
      </Press>
    </TopZone>
  );
}

function captionOf(profile: ProfileRecord | null): string {
  const joined = profile?.created_at && monthOnPhone(profile.created_at);
  return [profile?.username && `@${profile.username}`, joined && `joined ${joined}`]
    .filter(Boolean)
    .join(' · ');
}
