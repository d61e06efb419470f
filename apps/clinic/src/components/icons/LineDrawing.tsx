import { Svg } from 'react-native-svg';
import type { IconProps } from '../Icon';

/** The root of a drawing made of lines, on the grid of all other icons. */
export const LineDrawing = ({ color = 'currentColor', ...props }: IconProps) => (
  <Svg
    viewBox="0 0 24 24"
    fill="none"
    stroke={color}
    strokeWidth={2}
    strokeLinecap="round"
    strokeLinejoin="round"
    {...props}
  />
);
