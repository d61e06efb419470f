import { Circle } from 'react-native-svg';
import type { IconProps } from '../Icon';
import { SvgStrokeToFill } from './SvgStrokeToFill';

/** A dot in a label's colour. */
export const FilledCircleIcon = (props: IconProps) => (
  <SvgStrokeToFill viewBox="0 0 24 24" {...props}>
    <Circle cx={12} cy={12} r={10} />
  </SvgStrokeToFill>
);
