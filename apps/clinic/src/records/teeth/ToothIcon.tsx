/*
 * Draws a tooth as a single outline and hands all icon props on to `LineDrawing`.
 */
import { Path } from 'react-native-svg';
import type { IconProps } from '#/components/Icon';
import { LineDrawing } from '#/components/icons/LineDrawing';

/**
 * The final `Z` closes the outline, so the line has no gap where it began.
 */
const CROWN_AND_ROOTS =
  'M12 5.6C10.3 4.2 8.4 3.4 6.6 3.9 4.3 4.5 3.2 6.6 3.4 9c.2 1.9 1 3.2 1.5 5 .6 2.2.5 6 2.3 6.7 1.7.6 2-1.7 2.4-3.4.3-1.5.9-2.8 2.4-2.8s2.1 1.3 2.4 2.8c.4 1.7.7 4 2.4 3.4 1.8-.7 1.7-4.5 2.3-6.7.5-1.8 1.3-3.1 1.5-5 .2-2.4-.9-4.5-3.2-5.1-1.8-.5-3.7.3-5.4 1.7Z';

/** The icon before tooth numbers. */
export const ToothIcon = (props: IconProps) => (
  <LineDrawing {...props}>
    <Path d={CROWN_AND_ROOTS} />
  </LineDrawing>
);
