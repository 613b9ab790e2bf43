/*
 * Renders one centred caption with links to the terms and the privacy policy, whose addresses come
 * from the settings. The no-break space keeps the policy's two words on one line.
 */
import { settings } from '@/core/settings';
import { webLink } from '@/platform/web-link';
import { Text } from '@/ui';

type TermsLineProps = { color: string; linkColor: string };

/** What a sign-in agrees to, under the buttons that start one. */
export function TermsLine({ color, linkColor }: TermsLineProps) {
  // `as const` keeps `'underline'` a literal type, which the text style demands.
  const link = { color: linkColor, textDecorationLine: 'underline' } as const;
  return (
    <Text variant="caption" color={color} style={{ textAlign: 'center' }}>
      By continuing you agree to Hovi’s{' '}
      <Text variant="caption" style={link} {...webLink(settings.termsUrl)}>
        Terms
      </Text>{' '}
      and{' '}
      <Text variant="caption" style={link} {...webLink(settings.privacyUrl)}>
        {'Privacy\u00A0Policy'}
      </Text>
      .
    </Text>
  );
}
