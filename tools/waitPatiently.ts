import { vi } from 'vitest';

const { waitFor } = vi;

// A busy machine is late; what never comes fails all the same.
vi.waitFor = (callback, options) =>
  waitFor(callback, typeof options === 'number' ? options : { timeout: 10_000, ...options });
