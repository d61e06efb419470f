import type { Services } from '../services.ts';
import { platformGrantsOf, tellDevices } from './platformGrants.ts';

const LOOK_EVERY_MS = 1000;

/** `npm run operator` writes beside the running server: this tells the new owner's devices. Returns what ends it. */
export const keepOperators = (services: Pick<Services, 'store' | 'rows'>): (() => void) => {
  const { sqlite, transaction } = services.store;
  // Changes when another process has written, and only then.
  const readVersion = () => sqlite.pragma('data_version', { simple: true });
  let version: unknown;
  const follow = () => {
    const current = readVersion();
    if (current === version) return;
    version = current;
    transaction(() => {
      for (const userId of platformGrantsOf(services.store).operators()) tellDevices(services, userId);
    });
  };
  follow();
  const timer = setInterval(follow, LOOK_EVERY_MS);
  timer.unref();
  return () => clearInterval(timer);
};
