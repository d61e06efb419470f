import { createHash } from 'node:crypto';
import type { JWK } from 'jose';
import { z } from 'zod';
import { isOwnPage } from '../../http/isOwnPage.ts';
import type { Services } from '../../services.ts';
import type { PhoneAppSigners } from '../../website/phoneAppRoutes.ts';
import { AuthError } from '../AuthError.ts';
import { sameText } from '../sameText.ts';
import { isSignedBy, readPublicKey } from './publicKeys.ts';
import { readCbor } from './readCbor.ts';

/**
 * Passkeys belong to the name of the server's address, not to a number or a port: a demonstration calls itself
 * "localhost". With another name, none of them opens anything any more.
 */
export const relyingPartyOf = (own: string): string => new URL(own).hostname;

const bytes = z.string().transform((text) => Buffer.from(text, 'base64url'));

export const newCredential = z.object({
  response: z.object({ clientDataJSON: bytes, attestationObject: bytes }),
});
export const usedCredential = z.object({
  id: z.string(),
  response: z.object({ clientDataJSON: bytes, authenticatorData: bytes, signature: bytes }),
});

export type NewPasskey = { credentialId: string; publicKey: JWK; signCount: number };

const clientData = z.object({
  type: z.string(),
  challenge: z.string(),
  origin: z.url(),
  crossOrigin: z.boolean().optional(),
});

const sha256 = (data: Buffer | string) => createHash('sha256').update(data).digest();

const PRESENT = 0x01;
const VERIFIED = 0x04;
const HAS_CREDENTIAL = 0x40;

const demand = (isSo: boolean, what: string) => {
  if (!isSo) throw new AuthError(403, 'webauthn_verification_failed', `The credential has a wrong ${what}`);
};

/** What a credential must be for. `own` is the server's origin, `apps` are the names of its applications for Android. */
export type Asked = { challenge: string; own: string; apps: readonly string[] };

/** Android names the application by the certificate that signs it, where browsers and iPhones name a page. */
const nameOfApp = (certificate: string) =>
  `android:apk-key-hash:${Buffer.from(certificate.replaceAll(':', ''), 'hex').toString('base64url')}`;

export const makeAsker =
  ({ origin }: Pick<Services, 'origin'>, { androidCertificates = [] }: PhoneAppSigners = {}) =>
  (challenge: string): Asked => ({ challenge, own: origin(), apps: androidCertificates.map(nameOfApp) });

const checkClientData = (json: Buffer, type: string, { challenge, own, apps }: Asked) => {
  const data = clientData.parse(JSON.parse(json.toString()));
  demand(data.type === type, 'type');
  demand(sameText(data.challenge, challenge), 'challenge');
  demand((isOwnPage(data.origin, own) || apps.includes(data.origin)) && !data.crossOrigin, 'origin');
};

/** Checks what the authenticator signs beside the challenge: it must have verified itself who holds it. */
const readAuthenticatorData = (data: Buffer, own: string) => {
  demand(data.subarray(0, 32).equals(sha256(relyingPartyOf(own))), 'relying party');
  const flags = data.readUInt8(32);
  demand((flags & PRESENT) !== 0 && (flags & VERIFIED) !== 0, 'user verification');
  return { flags, signCount: data.readUInt32BE(33) };
};

/** Whatever cannot be read is refused like whatever is wrong. */
const refuseUnreadable = <T>(read: () => T): T => {
  try {
    return read();
  } catch (error) {
    if (error instanceof AuthError) throw error;
    throw new AuthError(400, 'webauthn_verification_failed', 'The credential cannot be read');
  }
};

/** Reads a new passkey. Its attestation is ignored, since authenticators of any maker will do. */
export const readNewPasskey = ({ response }: z.infer<typeof newCredential>, asked: Asked): NewPasskey =>
  refuseUnreadable(() => {
    checkClientData(response.clientDataJSON, 'webauthn.create', asked);
    const attestation = readCbor(response.attestationObject).value;
    const data = attestation instanceof Map ? attestation.get('authData') : undefined;
    if (!Buffer.isBuffer(data)) throw new TypeError('No authenticator data');
    const { flags, signCount } = readAuthenticatorData(data, asked.own);
    demand((flags & HAS_CREDENTIAL) !== 0, 'form');
    const keyStart = 55 + data.readUInt16BE(53);
    return {
      credentialId: data.subarray(55, keyStart).toString('base64url'),
      publicKey: readPublicKey(readCbor(data, keyStart).value),
      signCount,
    };
  });

/** Checks a sign-in by passkey, and returns the authenticator's new signature count. */
export const checkPasskey = (
  { response }: z.infer<typeof usedCredential>,
  asked: Asked,
  known: Pick<NewPasskey, 'publicKey' | 'signCount'>,
): number =>
  refuseUnreadable(() => {
    const { clientDataJSON, authenticatorData, signature } = response;
    checkClientData(clientDataJSON, 'webauthn.get', asked);
    const { signCount } = readAuthenticatorData(authenticatorData, asked.own);
    const signed = Buffer.concat([authenticatorData, sha256(clientDataJSON)]);
    demand(isSignedBy(known.publicKey, signed, signature), 'signature');
    // An authenticator that counts must have counted up, or there are two of them. Synced passkeys stay at 0.
    demand(signCount > known.signCount || (signCount === 0 && known.signCount === 0), 'count');
    return signCount;
  });
