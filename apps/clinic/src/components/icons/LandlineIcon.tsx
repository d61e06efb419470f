import { Path, Rect } from 'react-native-svg';
import type { IconProps } from '../Icon';
import { LineDrawing } from './LineDrawing';

/** A telephone on a desk, for numbers that are not a mobile's. */
export const LandlineIcon = (props: IconProps) => (
  <LineDrawing {...props}>
    <Rect x={2} y={3} width={5} height={18} rx={2} />
    <Path d="M7 6h13a2 2 0 0 1 2 2v10a2 2 0 0 1-2 2H7" />
    <Path d="M11 10h7" />
    <Path d="M11.5 14h.01M14.5 14h.01M17.5 14h.01M11.5 17h.01M14.5 17h.01M17.5 17h.01" />
  </LineDrawing>
);
