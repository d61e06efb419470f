import { CLIENT_CAPABILITIES } from '@quorvelane/domain/clientCapabilities';
import { compareVersions } from '@quorvelane/domain/compareVersions';
import type { Store } from '../store/store.ts';
import { knownBuildsOf } from './knownBuilds.ts';

const VERSION = /^\d+\.\d+/;

/**
 * The capabilities of a copy of the application, by its build or else by its version. Undefined for one that tells
 * neither: it is not to be locked out by mistake.
 */
export const capabilitiesOfClient = (
  store: Store,
  { bundle, version }: { bundle?: string | null; version?: string | null },
): readonly string[] | undefined => {
  const known = bundle ? knownBuildsOf(store).capabilitiesOf(bundle) : undefined;
  if (known || !version || !VERSION.test(version)) return known;
  return Object.entries(CLIENT_CAPABILITIES)
    .filter(([, { since }]) => compareVersions(version, since) >= 0)
    .map(([capability]) => capability);
};
