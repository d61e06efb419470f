/** Browsers know Arabic; the older ones only can't write durations. */
export const polyfillIntl = async (_language: string) => {
  if (!('DurationFormat' in Intl)) await import('@formatjs/intl-durationformat/polyfill.js');
  return true;
};
