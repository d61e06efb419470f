/*
 * Draws a closed crown outline and, below it, the open line of a post as two paths inside
 * `LineDrawing`, which receives the caller's icon props.
 */
import { Path } from 'react-native-svg';
import type { IconProps } from '#/components/Icon';
import { LineDrawing } from '#/components/icons/LineDrawing';

const CROWN =
  'M4.5 11V8.2C4.5 5.3 6.3 3.5 8.6 3.5c1.3 0 2.2.7 3.4.7s2.1-.7 3.4-.7c2.3 0 4.1 1.8 4.1 4.7V11c0 1.1-.9 1.7-1.9 1.3-1.7-.7-3.6-1-5.6-1s-3.9.3-5.6 1c-1 .4-1.9-.2-1.9-1.3Z';
/**
 * No closing `Z`, so the top stays open towards the crown.
 */
const POST = 'M8.5 15.5 9.3 19c.3 1 .9 1.5 1.9 1.5h1.6c1 0 1.6-.5 1.9-1.5l.8-3.5';

/** The icon of lab work. */
export const DentalProthesis = (props: IconProps) => (
  <LineDrawing {...props}>
    <Path d={CROWN} />
    <Path d={POST} />
  </LineDrawing>
);
