import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { shortNameLines } from '../base/font-scale';
import { colors, control, space } from '../base/tokens';
import type { PersonFace } from '../people';
import { FaceAvatar } from '../people/face-avatar';
import { Text } from '../text/text';
import { NameLine } from './name-line';

/** One entry of a list of people who may share an expense. */
export type SplitPerson = {
  face: PersonFace;
  /** "You" for the viewer, else the first name. */
  label: string;
};

type PersonLineProps = {
  person: SplitPerson;
  caption?: string | null;
  /** Drawn as out of the split. */
  dim?: boolean;
  /** Without the line along the top. */
  first?: boolean;
  /** Before the face. */
  lead?: ReactNode;
  /** At the end of the row. */
  children?: ReactNode;
};

/** One person's row in an editor of the split. */
export function PersonLine({ person, caption, dim = false, first, lead, children }: PersonLineProps) {
  const { face, label } = person;
  return (
    <View>
      {!first && <View style={styles.divider} />}
      <View style={styles.row}>
        {lead}
        <View style={dim && { opacity: 0.5 }}>
          <FaceAvatar face={face} />
        </View>
        <NameLine
          name={
            <>
              <Text
                variant="bodyStrong"
                numberOfLines={shortNameLines(label)}
                color={dim ? colors.textMuted : colors.text}
              >
                {label}
              </Text>
              {caption ? (
                <Text variant="caption" tabular color={colors.textMuted}>
                  {caption}
                </Text>
              ) : null}
            </>
          }
        >
          {children}
        </NameLine>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  divider: { height: StyleSheet.hairlineWidth, marginLeft: space[4], backgroundColor: colors.hairline },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space[3],
    minHeight: control.row,
    paddingHorizontal: space[4],
    paddingVertical: space[2],
  },
});
