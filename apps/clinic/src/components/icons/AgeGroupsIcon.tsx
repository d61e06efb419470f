/*
 * Draws three figures of growing size in one filled path, coloured through SvgStrokeToFill. The
 * heads have radii of 36, 46 and 56, and all three bodies end at y = 480, so the figures share a
 * ground line.
 */
import { Path } from 'react-native-svg';
import type { IconProps } from '../Icon';
import { SvgStrokeToFill } from './SvgStrokeToFill';

const CHILD_YOUTH_ADULT =
  'M56 260a36 36 0 1 0 72 0a36 36 0 1 0-72 0ZM86 316h12a46 46 0 0 1 46 46v72a46 46 0 0 1-46 46h-12a46 46 0 0 1-46-46v-72a46 46 0 0 1 46-46ZM190 174a46 46 0 1 0 92 0a46 46 0 1 0-92 0ZM230 240h12a58 58 0 0 1 58 58v124a58 58 0 0 1-58 58h-12a58 58 0 0 1-58-58v-124a58 58 0 0 1 58-58ZM354 88a56 56 0 1 0 112 0a56 56 0 1 0-112 0ZM404 164h12a72 72 0 0 1 72 72v172a72 72 0 0 1-72 72h-12a72 72 0 0 1-72-72v-172a72 72 0 0 1 72-72Z';

export const AgeGroupsIcon = (props: IconProps) => (
  <SvgStrokeToFill viewBox="0 0 512 512" {...props}>
    <Path d={CHILD_YOUTH_ADULT} />
  </SvgStrokeToFill>
);
