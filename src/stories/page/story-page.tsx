import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Scaled } from '@/first-run/story-kit';
import { hapticSelect } from '@/platform/haptics';
import { PANEL_H, PANEL_W } from './panel';
import { StoryCaption, StoryFrame } from './story-frame';

type StoryPageProps = {
  title: string;
  body: string;
  /** What a screen reader says of the scene. */
  picture: string;
  onBack: () => void;
  onSkip?: () => void;
  footer: ReactNode;
  /** The scene. */
  children: ReactNode;
};

/** A page of an introduction: a scene, what it means, and the ways on. */
export const StoryPage = ({ title, body, picture, onBack, onSkip, footer, children }: StoryPageProps) => (
  <StoryFrame
    onBack={() => {
      hapticSelect();
      onBack();
    }}
    onSkip={onSkip}
    footer={footer}
  >
    {(scale) => (
      <>
        <View accessible role="img" aria-label={picture} style={{ alignSelf: 'center' }}>
          <Scaled w={PANEL_W} h={PANEL_H} scale={scale}>
            {children}
          </Scaled>
        </View>
        <StoryCaption title={title} body={body} />
      </>
    )}
  </StoryFrame>
);
