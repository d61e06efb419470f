import { Circle, Path } from 'react-native-svg';
import type { IconProps } from '../Icon';
import { LineDrawing } from './LineDrawing';

/** Marks actions that ask for the second factor again. */
export const ShieldKeyholeIcon = (props: IconProps) => (
  <LineDrawing {...props}>
    <Path d="M12 2.5 4.5 5.2V12c0 4.8 3.2 7.9 7.5 9.5 4.3-1.6 7.5-4.7 7.5-9.5V5.2Z" />
    <Circle cx={12} cy={11} r={2} />
    <Path d="M12 13v3" />
  </LineDrawing>
);
