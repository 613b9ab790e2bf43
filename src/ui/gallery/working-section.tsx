/*
 * Shows the effects that mark work in progress: a beam round a card, orbs, and a sweep over a
 * photo with corner brackets. One `working` flag runs them all, passed as `active` to the beams
 * and inverted as `paused` to the orbs and the sweep, so a single button stops and restarts the
 * page.
 */
import { useState } from 'react';
import { Image, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { Button, Card, colors, Row, radius, Screen, space, Text } from '@/ui';
import { BorderBeam, BRACKET_STROKE, bracketPath, ScanSweep, ThinkingOrb } from '../working';
import { PHOTO } from './photo';
import { Specimen } from './specimen';

/**
 * Shared by the box, the photo, the sweep and the drawing, so that the layers cover each other
 * exactly. The bracket path is inset by half its stroke, because a stroke is centred on its path
 * and its outer half would be cut off at the edge. With a stroke of 4 the path would start at 2
 * and be 236 wide, so the ink would reach from 0 to 240.
 */
const FRAME = { width: 240, height: 300 };

export function WorkingSection() {
  // Starts on, so the effects run at first sight.
  const [working, setWorking] = useState(true);
  return (
    <Screen topInset>
      <Button
        title={working ? 'Stop' : 'Work'}
        small
        variant="secondary"
        onPress={() => setWorking(!working)}
      />
      <Specimen title="A card that is busy">
        <Card>
          <BorderBeam active={working} radius={radius.md} strength={1} />
          <Row style={{ gap: space[4] }}>
            <ThinkingOrb state="solving" size={64} displaySize={44} paused={!working} />
            <View style={{ flex: 1 }}>
              <Text variant="bodyStrong">Reading your receipt</Text>
              <Text variant="caption" color={colors.textMuted}>
                Lines and prices come in a moment.
              </Text>
            </View>
          </Row>
        </Card>
        <Card style={{ height: 180 }}>
          <BorderBeam active={working} radius={radius.md} />
          <Text color={colors.textMuted}>The usual strength</Text>
        </Card>
      </Specimen>
      <Specimen title="Orbs" row>
        <ThinkingOrb size={64} displaySize={120} paused={!working} />
        <ThinkingOrb paused={!working} />
        <ThinkingOrb state="breathing" size={20} paused={!working} />
        <ThinkingOrb size={20} displaySize={40} speed={2} paused={!working} />
      </Specimen>
      <Specimen title="Scanning">
        <View style={FRAME}>
          <Image source={{ uri: PHOTO }} alt="" style={{ ...FRAME, borderRadius: radius.md }} />
          <ScanSweep
            {...FRAME}
            radius={radius.md}
            sweeping
            paused={!working}
            style={{ position: 'absolute' }}
          />
          <Svg {...FRAME} style={{ position: 'absolute' }}>
            <Path
              d={bracketPath(
                {
                  x: BRACKET_STROKE / 2,
                  y: BRACKET_STROKE / 2,
                  w: FRAME.width - BRACKET_STROKE,
                  h: FRAME.height - BRACKET_STROKE,
                },
                radius.md,
              )}
              fill="none"
              stroke="#FFFFFF"
              strokeWidth={BRACKET_STROKE}
              strokeLinecap="round"
            />
          </Svg>
        </View>
      </Specimen>
    </Screen>
  );
}
