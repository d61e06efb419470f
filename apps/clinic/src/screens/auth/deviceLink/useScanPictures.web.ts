/**
 * In browsers, picks animated WebP clips or still pictures. The motion preference is read on each
 * call, so a change shows at the next render.
 */
const CLIPS = {
  phone: require('#assets/images/device-link/scan-phone.webp'),
  tablet: require('#assets/images/device-link/scan-tablet.webp'),
};
const STILLS = {
  phone: require('#assets/images/device-link/scan-phone.still.webp'),
  tablet: require('#assets/images/device-link/scan-tablet.still.webp'),
};

export const useScanPictures = (): Record<'phone' | 'tablet', number> =>
  matchMedia('(prefers-reduced-motion: reduce)').matches ? STILLS : CLIPS;
