import { vi } from 'vitest';
import { PATIENCE_MS } from './patience.mts';

const { waitFor } = vi;

// Vitest has no setting for the timeout of `vi.waitFor`.
vi.waitFor = (callback, options) =>
  waitFor(callback, typeof options === 'number' ? options : { timeout: PATIENCE_MS, ...options });
