import { router } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { Avatar, avatarSize, Button, colors, isAndroid, ListRow, space, Text } from '@/ui';
import { nameLines, useLargeLetters } from '@/ui/base/font-scale';
import { useIncrementalCount } from '@/ui/base/use-incremental-count';
import { Press } from '@/ui/controls/press';
import { type Named, personWords } from './person-words';

type PersonProps = Named & {
  id: string;
  details?: readonly (string | null | undefined | false)[];
  photo?: string | null;
  /** Without the line along the top. */
  first: boolean;
};

const openPerson = (id: string) => router.push({ pathname: '/user/[id]', params: { id } });

/** Says whom the steps in a row are about: "Add" stands there for each. A phone would stop at the group besides. */
const groupOf = (name: string) => (isAndroid ? null : ({ role: 'group', 'aria-label': name } as const));

type PersonRowProps = PersonProps & {
  /** Whether a press opens the person's page. */
  opens?: boolean;
  /** At the end: a step to take with them. */
  action?: RowAction;
};

type RowAction = { title: string; quiet?: boolean; disabled: boolean; onPress: () => void };

export function PersonRow({
  id,
  details = [],
  photo,
  first,
  opens = true,
  action,
  ...named
}: PersonRowProps) {
  const { title, caption, initials } = personWords(named, details);
  const actionBelow = useLargeLetters();
  return (
    <View {...(action ? groupOf(title) : null)}>
      {!first && <RowLine />}
      {/* The step stands beside the row and not within it: one control must not hold another. */}
      <View style={!actionBelow && { flexDirection: 'row', alignItems: 'center' }}>
        <View style={!actionBelow && { flex: 1 }}>
          <ListRow
            first
            chevron={!action}
            avatar={{ id, name: title, initials, imageUrl: photo, size: 'sm' }}
            title={title}
            // Rows without a caption are as high as the others.
            caption={caption || ' '}
            onPress={opens ? () => openPerson(id) : undefined}
          />
        </View>
        {action && (
          <View style={actionBelow ? styles.below : { paddingRight: space[4] }}>
            <Button
              title={action.title}
              spoken={`${action.title} ${title}`}
              variant={action.quiet ? 'ghost' : 'primary'}
              small
              disabled={action.disabled}
              onPress={action.onPress}
            />
          </View>
        )}
      </View>
    </View>
  );
}

/** Where the names begin. */
const NAME_LEFT = space[4] + avatarSize.sm + space[3];

const RowLine = () => <View style={styles.line} />;

type RequestRowProps = PersonProps & {
  onAccept: () => void;
  onDecline: () => void;
  disabled: boolean;
};

/** Somebody who waits for the user's answer. */
export function RequestRow({ id, details = [], photo, first, ...row }: RequestRowProps) {
  const { title, caption, initials } = personWords(row, details);
  return (
    <View {...groupOf(title)}>
      {!first && <RowLine />}
      <Press
        label={title}
        readsContent
        onPress={() => openPerson(id)}
        style={{
          flexDirection: 'row',
          alignItems: 'center',
          gap: space[3],
          paddingVertical: space[3],
          paddingHorizontal: space[4],
        }}
        pressedStyle={{ opacity: 0.6 }}
      >
        <View aria-hidden>
          <Avatar id={id} name={title} initials={initials} imageUrl={photo} size="sm" />
        </View>
        <View style={{ flex: 1 }}>
          <Text variant="title3" numberOfLines={nameLines()}>
            {title}
          </Text>
          {caption !== '' && (
            <Text variant="caption" color={colors.textMuted} numberOfLines={nameLines(2)}>
              {caption}
            </Text>
          )}
        </View>
      </Press>
      <View
        style={{ flexDirection: 'row', gap: space[2], paddingHorizontal: space[4], paddingBottom: space[4] }}
      >
        <Button
          title="Accept"
          spoken={`Accept ${title}`}
          small
          disabled={row.disabled}
          onPress={row.onAccept}
          style={{ flex: 1 }}
        />
        <Button
          title="Decline"
          spoken={`Decline ${title}`}
          variant="ghost"
          small
          disabled={row.disabled}
          onPress={row.onDecline}
          style={{ flex: 1 }}
        />
      </View>
    </View>
  );
}

const FIRST_ROWS = 12;

/** How many of a long list's rows to draw by now. */
export const useDrawnRows = (total: number, key?: string) =>
  useIncrementalCount(total, FIRST_ROWS, FIRST_ROWS, key);

const styles = StyleSheet.create({
  line: { height: StyleSheet.hairlineWidth, marginLeft: NAME_LEFT, backgroundColor: colors.hairline },
  below: { alignItems: 'flex-start', marginLeft: NAME_LEFT, paddingBottom: space[4] },
});
