import { Path } from 'react-native-svg';
import type { IconProps } from '#/components/Icon';
import { SvgStrokeToFill } from '#/components/icons/SvgStrokeToFill';

/** Back, seat, leg rest, column and foot. */
const PARTS = [
  'M100 41L204 261A44 44 0 0 1 124 299L20 79A44 44 0 0 1 100 41Z',
  'M176 256L330 256A44 44 0 0 1 330 344L176 344A44 44 0 0 1 176 256Z',
  'M368 270L486 358A40 40 0 0 1 438 422L320 334A40 40 0 0 1 368 270Z',
  'M218 330h72v110h-72Z',
  'M132 436L376 436A34 34 0 0 1 376 504L132 504A34 34 0 0 1 132 436Z',
].join('');

/** Marks chairs, wherever they are named. */
export const DentalChair = (props: IconProps) => (
  <SvgStrokeToFill viewBox="0 0 512 512" {...props}>
    <Path d={PARTS} />
  </SvgStrokeToFill>
);
