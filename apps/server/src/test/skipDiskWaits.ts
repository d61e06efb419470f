import type { RunningServer } from '../startServer.ts';

/**
 * What tests store need not outlive a power cut: on a machine whose disk is busy, each change would wait for it, and
 * now and then for longer than a test may take.
 */
export const skipDiskWaits = ({ services }: RunningServer): void => {
  services.store.sqlite.pragma('synchronous = OFF');
};
