import { bundles } from './bundles';
import { packages } from './packages';
import type { Updates } from './Updates';

export type * from './Updates';

export const updates: Updates = {
  bundles,
  // Loaded at the first call: a build without the native part fails there, and not when it starts.
  store: {
    check: async () => (await import('expo-in-app-updates')).checkForUpdate(),
    start: async (isImmediate) => (await import('expo-in-app-updates')).startUpdate(isImmediate),
  },
  packages,
};
