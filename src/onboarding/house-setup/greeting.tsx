/*
 * Shows the user's photo beside a welcome whose entrance is delayed a little. A caller can pass
 * its own wrapper for the photo's entrance; without one it uses the same Enter as the heading.
 */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Enter, Heading, MyPhoto } from '@/first-run/setup-chrome';
import { sentence } from '@/money/text';

export type Greeted = { userId: string; firstName: string; photo: string | null };

type GreetingProps = Greeted & {
  /** Lets the photo arrive in a way of its own. */
  Photo?: (props: { children: ReactNode }) => ReactNode;
};

/**
 * An empty first name is allowed: the heading falls back to a plain "Welcome." and the photo gets
 * "?" for a name.
 */
export function Greeting({ userId, firstName, photo, Photo = Enter }: GreetingProps) {
  return (
    <View style={{ flexDirection: 'row', alignItems: 'center', gap: 14 }}>
      <Photo>
        <MyPhoto id={userId} name={firstName || '?'} uri={photo} size={52} ring />
      </Photo>
      <Enter delay={140} style={{ flex: 1 }}>
        <Heading>{firstName ? sentence(`Welcome, ${firstName}`) : 'Welcome.'}</Heading>
      </Enter>
    </View>
  );
}
