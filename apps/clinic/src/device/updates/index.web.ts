import { noBundles } from './noBundles';
import type { Updates } from './Updates';

export type * from './Updates';

const unsupported = () => {
  throw new Error('A browser installs no applications');
};

/** The next build of a page comes with its service worker. */
export const updates: Updates = {
  bundles: noBundles,
  store: { check: async () => ({ updateAvailable: false }), start: async () => false },
  packages: {
    abis: [],
    createFolder: unsupported,
    list: () => null,
    size: () => null,
    remove: unsupported,
    rename: unsupported,
    read: unsupported,
    freeSpace: () => 0,
    download: unsupported,
    install: unsupported,
  },
};
