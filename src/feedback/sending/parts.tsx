/*
 * Two small pieces shared by the form and the list of earlier requests: a bordered button and an
 * error text.
 */
import { Press } from '@/ui/controls/press';
import { Icon, type IconName } from '@/ui/icons/icon';
import { N, NText, type RilvaFonts, rilvaType } from './rilva-kit';

type QuietButtonProps = { title: string; icon?: IconName; onPress: () => void; fonts: RilvaFonts };

export function QuietButton({ title, icon, onPress, fonts }: QuietButtonProps) {
  // Without alignSelf the button would stretch across a column; with it, it is only as wide as its
  // content. The icon is optional and stands after the title.
  return (
    <Press
      label={title}
      onPress={onPress}
      reach={5}
      style={{
        minHeight: 34,
        flexDirection: 'row',
        alignItems: 'center',
        alignSelf: 'flex-start',
        gap: 8,
        paddingHorizontal: 12,
        borderWidth: 1,
        borderColor: N.line,
        backgroundColor: N.fill,
      }}
      pressedStyle={{ backgroundColor: N.line }}
    >
      <NText style={rilvaType(fonts).body}>{title}</NText>
      {icon && <Icon name={icon} size={16} color={N.fg} />}
    </Press>
  );
}

/** What went wrong, said aloud as well. */
export function Problem({ text, fonts }: { text: string; fonts: RilvaFonts }) {
  // The assertive live region makes Android's screen reader break off what it is saying when the
  // text appears or changes.
  return (
    <NText
      accessibilityRole="alert"
      accessibilityLiveRegion="assertive"
      style={[rilvaType(fonts).body, { fontSize: 13, lineHeight: 18, color: N.err }]}
    >
      {text}
    </NText>
  );
}
