/*
 * Draws a filled tooth with a cross cut out of it. The size of 200 is only a default, because the
 * props are spread after it.
 */
import { Path } from 'react-native-svg';
import type { IconProps } from '#/components/Icon';
import { SvgStrokeToFill } from '#/components/icons/SvgStrokeToFill';

export const TOOTH_MISSING_VIEW_BOX = '0 0 24 24';
/**
 * Tooth and cross must stay in one path: under the `evenodd` rule, the cross inside the tooth
 * becomes a hole. As a path of its own, it would be filled like the tooth and disappear. The
 * coordinates belong to the view box above.
 */
export const TOOTH_MISSING_PATHS = [
  // A tooth, crossed out.
  'M7.5 2C4.5 2 3 4.3 3 7c0 2.4.9 3.7 1.5 5.6.6 2 .5 4.5 1 6.4.4 1.7 1.1 3 2.2 3 1.7 0 1.7-2 2.1-4 .3-1.6.8-2.8 2.2-2.8s1.9 1.2 2.2 2.8c.4 2 .4 4 2.1 4 1.1 0 1.8-1.3 2.2-3 .5-1.9.4-4.4 1-6.4.6-1.9 1.5-3.2 1.5-5.6 0-2.7-1.5-5-4.5-5-1.8 0-2.7.8-4.5.8S9.3 2 7.5 2ZM12 9.94L13.87 11.82L15.22 10.47L13.34 8.6L15.22 6.73L13.87 5.38L12 7.26L10.13 5.38L8.78 6.73L10.66 8.6L8.78 10.47L10.13 11.82Z',
];

/** The icon of a missing tooth. */
export const ToothMissing = (props: IconProps) => (
  <SvgStrokeToFill width={200} height={200} viewBox={TOOTH_MISSING_VIEW_BOX} {...props}>
    {TOOTH_MISSING_PATHS.map((path) => (
      <Path key={path} d={path} fillRule="evenodd" />
    ))}
  </SvgStrokeToFill>
);
