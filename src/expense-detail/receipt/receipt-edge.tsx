import Svg, { Path } from 'react-native-svg';
import { colors } from '@/ui';
import { EDGE_HEIGHT, edgePath } from './edge-path';

type ReceiptEdgeProps = { width: number; top: boolean };

/** The torn edge of a receipt: a strip with half circles cut out of its outer side. */
export function ReceiptEdge({ width, top }: ReceiptEdgeProps) {
  return (
    <Svg width={width} height={EDGE_HEIGHT} style={top ? TOP : BOTTOM}>
      <Path d={edgePath(width, top)} fill={colors.card} />
    </Svg>
  );
}

// The strips lie a little over the paper: a scaled picture would show a gap between them.
const TOP = { marginBottom: -1 };
const BOTTOM = { marginTop: -1 };
