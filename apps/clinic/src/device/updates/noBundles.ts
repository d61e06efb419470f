import type { BundleUpdater } from './Updates';

/** Where no bundle but the installed one can run: in browsers, and in development. */
export const noBundles: BundleUpdater = {
  start: () => {},
  builtInChannel: '',
  channel: () => '',
  isChannelSwitched: () => false,
  resetChannel: async () => {},
  cohort: () => '',
  setCohort: () => {},
  check: async () => null,
  onProgress: () => () => {},
  reload: async () => {},
};
