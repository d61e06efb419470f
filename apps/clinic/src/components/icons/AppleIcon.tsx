/*
 * Draws the apple and its leaf as one filled path in the caller's colour. The view box starts at
 * 1.8, 1 and spans 21 units, which enlarges the shape slightly at the default size of 24.
 */
import { Path } from 'react-native-svg';
import type { IconProps } from '../Icon';
import { SvgStrokeToFill } from './SvgStrokeToFill';

const APPLE =
  'M17.1 12.7c0-2.5 2-3.7 2.1-3.8a4.6 4.6 0 0 0-3.6-2c-1.5-.1-3 .9-3.7.9-.8 0-2-.9-3.2-.9a4.8 4.8 0 0 0-4 2.5c-1.7 3-.4 7.4 1.2 9.8.8 1.2 1.8 2.5 3.1 2.5 1.2-.1 1.7-.8 3.2-.8s1.9.8 3.2.8 2.2-1.2 3-2.4c.9-1.4 1.3-2.7 1.3-2.8 0 0-2.6-1-2.6-3.8ZM14.7 5.5c.7-.8 1.1-2 1-3.1-1 0-2.2.6-2.9 1.4-.6.7-1.2 1.9-1 3 1.1.1 2.2-.5 2.9-1.3Z';

export const AppleIcon = (props: IconProps) => (
  <SvgStrokeToFill width={24} height={24} viewBox="1.8 1 21 21" {...props}>
    <Path d={APPLE} />
  </SvgStrokeToFill>
);
