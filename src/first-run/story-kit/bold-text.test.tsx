/*
 * Guards the rule that bold text is set by font family alone: one test renders the text variants
 * and checks their styles, the other searches the source for bold weights.
 */
import { readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { render, screen } from '@testing-library/react-native';
import { StyleSheet } from 'react-native';
import { money, Text, textVariants } from '@/ui';
import type { TextVariant } from '@/ui/base/tokens';
import { T } from './text';

// Android has no second, bolder file of a family that is bold already, and falls back to its own typeface.
test('bold text names its family and no weight', async () => {
  const variants = Object.keys(textVariants) as TextVariant[];
  await render(
    <>
      {variants.map((variant) => (
        <Text key={variant} variant={variant}>
          text
        </Text>
      ))}
      <T size={12} weight="700">
        text
      </T>
    </>,
  );
  const drawn = screen.getAllByText('text').map(({ props }) => StyleSheet.flatten(props.style));
  for (const { fontFamily, fontWeight } of [...drawn, ...Object.values(money)]) {
    // A missing weight counts as 400 and passes; 700 fails, and so does `'bold'`, because it
    // becomes NaN and no comparison with NaN holds.
    expect([fontFamily, Number(fontWeight ?? 400) < 700]).toEqual([expect.stringMatching(/^Inter_/), true]);
  }
});

test('bold text takes `bold` from the tokens', () => {
  const src = path.join(__dirname, '../..');
  const naming = readdirSync(src, { recursive: true, encoding: 'utf8' }).filter(
    (file) =>
      /(?<!\.web|\.test)\.tsx?$/.test(file) &&
      /fontWeight\W+(['"]?[789]00|['"]bold)/.test(readFileSync(path.join(src, file), 'utf8')),
  );
  // The tokens file is the one place allowed to name a bold weight; test and `.web` files aren't
  // searched.
  expect(naming).toEqual(['ui/base/tokens.ts']);
});
