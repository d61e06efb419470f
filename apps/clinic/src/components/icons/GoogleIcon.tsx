/*
 * Draws the letter G from four coloured pieces that meet at shared points. `color` and
 * `strokeWidth` are taken out of the props, so they don't reach the Svg element, while a given
 * size replaces the default of 24.
 */
import { Path, Svg } from 'react-native-svg';
import type { IconProps } from '../Icon';

/**
 * Fills are also the React keys, so they must stay distinct.
 */
const PARTS = [
  {
    d: 'M23.5 12.3c0-.8-.1-1.6-.2-2.3H12v4.5h6.5a5.5 5.5 0 0 1-2.4 3.6v3h3.9c2.3-2.1 3.5-5.2 3.5-8.8Z',
    fill: '#4285f4',
  },
  { d: 'M12 24c3.2 0 6-1.1 8-2.9l-3.9-3a7.2 7.2 0 0 1-10.8-3.8h-4v3.1A12 12 0 0 0 12 24Z', fill: '#34a853' },
  { d: 'M5.3 14.3a7.2 7.2 0 0 1 0-4.6V6.6h-4a12 12 0 0 0 0 10.8l4-3.1Z', fill: '#fbbc05' },
  { d: 'M12 4.8c1.8 0 3.3.6 4.6 1.8L20 3.2A12 12 0 0 0 1.3 6.6l4 3.1A7.2 7.2 0 0 1 12 4.8Z', fill: '#ea4335' },
];

/** In its own colours, whatever stands around it. */
export const GoogleIcon = ({ color: _, strokeWidth: __, ...props }: IconProps) => (
  <Svg width={24} height={24} viewBox="0 0 24 24" {...props}>
    {PARTS.map(({ d, fill }) => (
      <Path key={fill} d={d} fill={fill} />
    ))}
  </Svg>
);
