import { MINUTE_MS } from '@quorvelane/domain/durations';
import type { Account } from '../accounts.ts';
import { type Asked, relyingPartyOf } from './credentials.ts';
import { SIGNATURE_ALGORITHMS } from './publicKeys.ts';

const TIMEOUT_MS = 5 * MINUTE_MS;

const nameCredentials = (ids: readonly string[]) => ids.map((id) => ({ type: 'public-key', id }));

/** What the device is asked to make; `known` are the passkeys that it need not make again. */
export const creationOptions = (
  { challenge, own }: Asked,
  { id, email, phone }: Account,
  known: readonly string[] = [],
) => ({
  challenge,
  rp: { id: relyingPartyOf(own), name: 'كورفيلان' },
  user: {
    id: Buffer.from(id).toString('base64url'),
    name: email ?? phone ?? '',
    displayName: email ?? phone ?? '',
  },
  pubKeyCredParams: SIGNATURE_ALGORITHMS.map((alg) => ({ type: 'public-key', alg })),
  excludeCredentials: nameCredentials(known),
  authenticatorSelection: { residentKey: 'required', requireResidentKey: true, userVerification: 'required' },
  attestation: 'none',
  timeout: TIMEOUT_MS,
});

/** Without `allowed` the device offers all that it has for the application. */
export const requestOptions = ({ challenge, own }: Asked, allowed: readonly string[] = []) => ({
  challenge,
  rpId: relyingPartyOf(own),
  allowCredentials: nameCredentials(allowed),
  userVerification: 'required',
  timeout: TIMEOUT_MS,
});
