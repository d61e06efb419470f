import { Svg } from 'react-native-svg';
import type { IconProps } from '../Icon';

/** The root of an icon made of filled shapes: it fills them with `color`, which other icons use for their lines. */
export const SvgStrokeToFill = ({ color = 'currentColor', strokeWidth: _, ...props }: IconProps) => (
  <Svg fill={color} stroke="none" {...props} />
);
