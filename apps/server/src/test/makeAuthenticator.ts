/*
 * Plays a WebAuthn authenticator in plain Node code. One P-256 key pair and one random credential
 * id are made per call and shared by `create` and `get`, so an answer from `get` can be checked
 * against the public key that `create` handed out. Both build their answers from the same two
 * helpers, one for the client data and one for the authenticator data. A test passes a `Forgery`
 * to `get` to change single fields, and whatever it leaves out stays honest.
 */
import { createHash, generateKeyPairSync, type KeyObject, randomBytes, sign } from 'node:crypto';

/** What may be wrong in an authenticator's answer. */
export type Forgery = {
  origin?: string;
  relyingParty?: string;
  flags?: number;
  signCount?: number;
  challenge?: string;
  type?: string;
  key?: KeyObject;
};

const sha256 = (data: Buffer | string) => createHash('sha256').update(data).digest();
const base64url = (data: Buffer | string) => Buffer.from(data).toString('base64url');
/**
 * The length takes a single byte, so this holds for at most 255 bytes. The longest input here, the
 * data in `create`, has 148.
 */
const cborBytes = (bytes: Buffer) => Buffer.concat([Buffer.from([0x58, bytes.length]), bytes]);
/**
 * The length is added to the first byte itself, which CBOR allows only up to 23. It counts
 * characters, so the text must be ASCII.
 */
const cborText = (text: string) => Buffer.concat([Buffer.from([0x60 + text.length]), Buffer.from(text)]);

/** A passkey device without a browser, which also lies as it is told. */
export const makeAuthenticator = (pageOrigin: string) => {
  const keys = generateKeyPairSync('ec', { namedCurve: 'P-256' });
  const { x = '', y = '' } = keys.publicKey.export({ format: 'jwk' });
  const id = randomBytes(16);
  const publicKey = Buffer.concat([
    Buffer.from([0xa5, 0x01, 0x02, 0x03, 0x26, 0x20, 0x01, 0x21]),
    cborBytes(Buffer.from(x, 'base64url')),
    Buffer.from([0x22]),
    cborBytes(Buffer.from(y, 'base64url')),
  ]);
  const credential = { id: base64url(id), rawId: base64url(id), type: 'public-key', clientExtensionResults: {} };

  const clientData = (challenge: string, type: string, origin = pageOrigin) =>
    Buffer.from(JSON.stringify({ type, challenge, origin }));
  const authenticatorData = ({ relyingParty = 'localhost', flags = 0x05, signCount = 0 }: Forgery) => {
    const head = Buffer.alloc(5);
    head.writeUInt8(flags);
    head.writeUInt32BE(signCount, 1);
    return Buffer.concat([sha256(relyingParty), head]);
  };

  return {
    create: (challenge: string) => {
      const data = Buffer.concat([
        authenticatorData({ flags: 0x45, signCount: 7 }),
        Buffer.alloc(16),
        Buffer.from([0, id.length]),
        id,
        publicKey,
      ]);
      const attestation = Buffer.concat([
        Buffer.from([0xa3]),
        ...[cborText('fmt'), cborText('none'), cborText('attStmt'), Buffer.from([0xa0]), cborText('authData')],
        cborBytes(data),
      ]);
      const clientDataJSON = base64url(clientData(challenge, 'webauthn.create'));
      return { ...credential, response: { clientDataJSON, attestationObject: base64url(attestation) } };
    },

    get: (challenge: string, forgery: Forgery = {}) => {
      const json = clientData(forgery.challenge ?? challenge, forgery.type ?? 'webauthn.get', forgery.origin);
      // A forged count replaces the 8, which is otherwise one more than the 7 given by `create`.
      const data = authenticatorData({ signCount: 8, ...forgery });
      // The signature covers the forged fields too, so it stays valid for them. Only a foreign
      // `key` makes the signature itself fail.
      const signature = sign('sha256', Buffer.concat([data, sha256(json)]), forgery.key ?? keys.privateKey);
      return {
        ...credential,
        response: {
          clientDataJSON: base64url(json),
          authenticatorData: base64url(data),
          signature: base64url(signature),
        },
      };
    },
  };
};
