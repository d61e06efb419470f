import { Path } from 'react-native-svg';
import type { IconProps } from '../../../components/Icon';
import { SvgStrokeToFill } from '../../../components/icons/SvgStrokeToFill';

/** Headrest, back, seat, leg rest, armrest, column and foot. */
const PARTS = [
  'M96 55L118 93A30 30 0 0 1 66 123L44 85A30 30 0 0 1 96 55Z',
  'M147 150L203 250A36 36 0 0 1 141 286L85 186A36 36 0 0 1 147 150Z',
  'M196 264L336 264A36 36 0 0 1 336 336L196 336A36 36 0 0 1 196 264Z',
  'M373 280L461 356A32 32 0 0 1 419 404L331 328A32 32 0 0 1 373 280Z',
  'M206 178L300 178A18 18 0 0 1 300 214L206 214A18 18 0 0 1 206 178Z',
  'M236 330h56v100h-56Z',
  'M164 424L364 424A28 28 0 0 1 364 480L164 480A28 28 0 0 1 164 424Z',
].join('');

/** Marks chairs, wherever they are named. */
export const DentalChair = (props: IconProps) => (
  <SvgStrokeToFill viewBox="0 0 512 512" {...props}>
    <Path d={PARTS} />
  </SvgStrokeToFill>
);
