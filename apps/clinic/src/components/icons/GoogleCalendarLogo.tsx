/*
 * Draws the calendar logo from flat coloured pieces, with the digits 31 stroked over them. The
 * pieces span 192.5 units, so moving them by 3.75 centres them in the view box of 200.
 */
import { G, Path, Svg, type SvgProps } from 'react-native-svg';

/**
 * Each fill doubles as the React key, so no two parts may share a colour. The last part is a
 * triangle, which leaves the bottom right corner cut off.
 */
const PARTS = [
  { d: 'M45.6 45.6h101.3v101.3H45.6Z', fill: '#fff' },
  { d: 'M15.2 0h131.7v45.6H45.6v101.3H0V15.2A15.2 15.2 0 0 1 15.2 0Z', fill: '#4285f4' },
  { d: 'M146.9 45.6h45.6v101.3h-45.6Z', fill: '#fbbc04' },
  { d: 'M45.6 146.9h101.3v45.6H45.6Z', fill: '#34a853' },
  { d: 'M146.9 0h30.4a15.2 15.2 0 0 1 15.2 15.2v30.4h-45.6Z', fill: '#1967d2' },
  { d: 'M0 146.9h45.6v45.6H15.2A15.2 15.2 0 0 1 0 177.3Z', fill: '#188038' },
  { d: 'M146.9 146.9h45.6l-45.6 45.6Z', fill: '#ea4335' },
];

/** Marks what comes from Google Calendar, with the same colours in both themes. */
export const GoogleCalendarLogo = (props: SvgProps) => (
  <Svg viewBox="0 0 200 200" {...props}>
    <G transform="translate(3.75 3.75)">
      {PARTS.map(({ d, fill }) => (
        <Path key={fill} d={d} fill={fill} />
      ))}
      <Path
        d="M63 79c4-9 13-12 21-8 9 5 9 18-1 22-2 1-4 1-7 1 3 0 5 0 8 1 11 4 12 19 2 25-9 5-20 2-24-8M108 80l16-11v54"
        fill="none"
        stroke="#1a73e8"
        strokeWidth={11}
      />
    </G>
  </Svg>
);
