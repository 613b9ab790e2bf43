import { View } from 'react-native';
import { EmptyState } from '@/ui/empty-state';
import { colors } from '@/ui/tokens';
import { PhotoBack } from '@/welcome/setup-chrome';

export type ValueStoryProps = {
  /** The pager shows this page. */
  active: boolean;
  /** The story is over, or skipped. */
  onDone: () => void;
  /** Back from the first scene. */
  onExit: () => void;
  /** Coming back from the page after it, the story shows its last scene. */
  enterAtEnd: boolean;
};

/** Where the story of what the app does will play. */
export function ValueStory({ onDone, onExit }: ValueStoryProps) {
  return (
    <View style={{ flex: 1, justifyContent: 'center', backgroundColor: colors.bg }}>
      <EmptyState
        ghost="page"
        badge="…"
        title="Not here yet"
        hint="The story of how Hovi works is still being built."
        action={{ title: 'Go on', onPress: onDone }}
      />
      <PhotoBack onPress={onExit} />
    </View>
  );
}
