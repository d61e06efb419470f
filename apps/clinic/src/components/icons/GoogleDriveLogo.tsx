/*
 * Draws the Drive triangle from six coloured pieces that meet at shared points and leave the
 * middle open. The view box is wider than it is high, so in a square of 24 the logo is about 21.4
 * high and centred.
 */
import { Path, Svg, type SvgProps } from 'react-native-svg';

/**
 * The fills serve as React keys and have to differ from each other.
 */
const PARTS = [
  { d: 'm6.6 66.85 3.85 6.65c.8 1.4 1.95 2.5 3.3 3.3L27.5 53H0c0 1.55.4 3.1 1.2 4.5Z', fill: '#0066da' },
  { d: 'M43.65 25 29.9 1.2c-1.35.8-2.5 1.9-3.3 3.3l-25.4 44A9.06 9.06 0 0 0 0 53h27.5Z', fill: '#00ac47' },
  {
    d: 'M73.55 76.8c1.35-.8 2.5-1.9 3.3-3.3l1.6-2.75L86.1 57.5c.8-1.4 1.2-2.95 1.2-4.5H59.8l5.85 11.5Z',
    fill: '#ea4335',
  },
  { d: 'M43.65 25 57.4 1.2C56.05.4 54.5 0 52.9 0H34.4c-1.6 0-3.15.45-4.5 1.2Z', fill: '#00832d' },
  { d: 'M59.8 53H27.5L13.75 76.8c1.35.8 2.9 1.2 4.5 1.2h50.8c1.6 0 3.15-.45 4.5-1.2Z', fill: '#2684fc' },
  {
    d: 'm73.4 26.5-12.7-22c-.8-1.4-1.95-2.5-3.3-3.3L43.65 25 59.8 53h27.45c0-1.55-.4-3.1-1.2-4.5Z',
    fill: '#ffba00',
  },
];

/** In its own colours in both themes. */
export const GoogleDriveLogo = (props: SvgProps) => (
  <Svg viewBox="0 0 87.3 78" {...props}>
    {PARTS.map(({ d, fill }) => (
      <Path key={fill} d={d} fill={fill} />
    ))}
  </Svg>
);
