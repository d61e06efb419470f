/** Phones don't play moving pictures without a decoder of several megabytes: they show the step that matters. */
export const scanPictures = (): Record<'phone' | 'tablet', number> => ({
  phone: require('../../../../assets/images/device-link/scan-phone.still.webp'),
  tablet: require('../../../../assets/images/device-link/scan-tablet.still.webp'),
});
