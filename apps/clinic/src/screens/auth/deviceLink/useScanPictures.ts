import { useReducedMotion } from 'react-native-reanimated';

/** GIF, not WebP as in browsers: to animate that, phones would need a decoder of several megabytes. */
const CLIPS = {
  phone: require('#assets/images/device-link/scan-phone.gif'),
  tablet: require('#assets/images/device-link/scan-tablet.gif'),
};
const STILLS = {
  phone: require('#assets/images/device-link/scan-phone.still.webp'),
  tablet: require('#assets/images/device-link/scan-tablet.still.webp'),
};

export const useScanPictures = (): Record<'phone' | 'tablet', number> => (useReducedMotion() ? STILLS : CLIPS);
