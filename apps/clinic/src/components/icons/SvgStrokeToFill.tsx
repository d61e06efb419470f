import { Svg } from 'react-native-svg';
import type { IconProps } from '../Icon';

/** The root of a drawing made of filled shapes: it is filled with the colour that others draw their lines in. */
export const SvgStrokeToFill = ({ color = 'currentColor', strokeWidth: _, ...props }: IconProps) => (
  <Svg fill={color} stroke="none" {...props} />
);
