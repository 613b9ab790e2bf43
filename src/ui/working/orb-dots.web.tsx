/*
 * Paints the whole orb on one canvas whenever the clock moves, without a render in React. The
 * frame state is worked out once for each painting and shared by all dots.
 */
import { useRef } from 'react';
import { useAnimatedReaction } from 'react-native-reanimated';
import { colors } from '../base/tokens';
import type { OrbDotsProps } from './orb-dots';
import { rubikDot, rubikFrameState } from './orb-engine';

/** All dots in one drawing: so many moving elements would keep a browser busy. */
export function OrbDots({ orb, width, clock }: OrbDotsProps) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const pixels = Math.ceil(width * window.devicePixelRatio);

  // A canvas loses its picture when its width or height is set. With `pixels` among the
  // dependencies the reaction starts anew and paints again, even while the clock stands still.
  useAnimatedReaction(
    () => clock.value,
    (time) => {
      const drawing = canvas.current?.getContext('2d');
      if (!drawing) return;
      const { size, tuning, moves, lattice } = orb;
      const frame = rubikFrameState(time, tuning.moveCount);
      // Lets the dots keep orb units: a size of 64 on 128 pixels makes each unit two pixels.
      drawing.setTransform(pixels / size, 0, 0, pixels / size, 0, 0);
      drawing.clearRect(0, 0, size, size);
      drawing.fillStyle = colors.text;
      for (let i = 0; i < lattice.length; i += 3) {
        const dot = rubikDot(lattice[i]!, lattice[i + 1]!, lattice[i + 2]!, moves, frame, size, tuning);
        drawing.globalAlpha = Math.min(1, 1 - dot.white);
        drawing.beginPath();
        drawing.arc(dot.x, dot.y, dot.r, 0, 2 * Math.PI);
        drawing.fill();
      }
    },
    [orb, pixels, clock],
  );

  return <canvas ref={canvas} width={pixels} height={pixels} style={{ width, height: width }} />;
}
