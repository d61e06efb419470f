/*
 * Reads from the request's headers what the application says of itself. All values pass through
 * one reader that limits their length, and what is missing or malformed becomes undefined instead
 * of failing.
 */
import type { RegionalDomain } from '@quorvelane/domain/places/listedCountries';

/** What the application says of itself and its device with every request. */
export type ClientHeaders = {
  variant?: string;
  version?: string;
  build?: string;
  bundle?: string;
  device?: Record<string, string>;
  /** The domain whose countries the application offers. */
  domain?: RegionalDomain;
};

const MAX_LENGTH = 2000;

const readDevice = (json: string | undefined): Record<string, string> | undefined => {
  if (!json) return undefined;
  try {
    const device: unknown = JSON.parse(json);
    if (!device || typeof device !== 'object' || Array.isArray(device)) return undefined;
    // Other values are dropped one by one: `{"os":"a","api":34}` becomes `{"os":"a"}`.
    return Object.fromEntries(Object.entries(device).filter(([, value]) => typeof value === 'string'));
  } catch {
    return undefined;
  }
};

export const readClientHeaders = (headers: Headers): ClientHeaders => {
  // An empty header counts as absent. A device description beyond the limit is cut within its
  // JSON, and is then undefined as a whole.
  const read = (name: string) => headers.get(`x-quorvelane-${name}`)?.slice(0, MAX_LENGTH) || undefined;
  const domain = read('domain');
  return {
    variant: read('variant'),
    version: read('version'),
    build: read('build'),
    bundle: read('bundle'),
    device: readDevice(read('device')),
    domain: domain === 'sy' || domain === 'net' ? domain : undefined,
  };
};
