import { identity } from '#/device/identity';
import { DOMAIN } from '../environment/environment';

/** Headers carry ASCII only, and a device may be named in any script. */
const toAscii = (json: string) =>
  json.replace(/[^\x20-\x7e]/g, (character) => `\\u${character.charCodeAt(0).toString(16).padStart(4, '0')}`);

/** What this copy of the application says of itself with every request to the API, the sync's uploads included. */
export const appClientHeaders = (): Record<string, string> => ({
  'x-quorvelane-variant': identity.variant,
  'x-quorvelane-version': identity.version,
  'x-quorvelane-build': identity.build,
  'x-quorvelane-bundle': identity.bundle,
  'x-quorvelane-domain': DOMAIN,
  'x-quorvelane-device': toAscii(JSON.stringify(identity.device)),
});
