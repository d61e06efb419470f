import { createHmac, randomBytes } from 'node:crypto';
import { sameText } from '../sameText.ts';

const STEP_MS = 30_000;
const SECRET_BYTES = 20;
const BASE32_ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ234567';

/** Base32, as authenticator apps take a secret. Without padding: the length must be a multiple of five bytes. */
const toBase32 = (bytes: Buffer): string => {
  const bits = [...bytes].map((byte) => byte.toString(2).padStart(8, '0')).join('');
  return (bits.match(/.{5}/g) ?? []).map((group) => BASE32_ALPHABET[Number.parseInt(group, 2)]).join('');
};

const fromBase32 = (text: string): Buffer => {
  const bits = [...text].map((letter) => BASE32_ALPHABET.indexOf(letter).toString(2).padStart(5, '0')).join('');
  return Buffer.from((bits.match(/.{8}/g) ?? []).map((byte) => Number.parseInt(byte, 2)));
};

const stepAt = (time: number) => Math.floor(time / STEP_MS);

const codeOfStep = (secret: string, step: number): string => {
  const counter = Buffer.alloc(8);
  counter.writeBigUInt64BE(BigInt(step));
  const digest = createHmac('sha1', fromBase32(secret)).update(counter).digest();
  const offset = (digest.at(-1) ?? 0) & 0xf;
  return String((digest.readUInt32BE(offset) & 0x7fff_ffff) % 1_000_000).padStart(6, '0');
};

export const makeTotpSecret = (): string => toBase32(randomBytes(SECRET_BYTES));

/** What an authenticator app shows at a time. */
export const totpCode = (secret: string, time = Date.now()): string => codeOfStep(secret, stepAt(time));

/** The half minute that a code belongs to, if it is now, just over or about to come: clocks differ. */
export const findTotpStep = (secret: string, code: string): number | undefined => {
  const now = stepAt(Date.now());
  // The latest first: should two be alike, the code isn't taken for one that was used.
  return [now + 1, now, now - 1].find((step) => sameText(codeOfStep(secret, step), code));
};

/** The address that the QR code holds. */
export const totpAddress = (secret: string, accountName: string, issuer: string): string => {
  const details = new URLSearchParams({ secret, issuer, algorithm: 'SHA1', digits: '6', period: '30' });
  // Authenticator apps show a "+" as it stands.
  const query = details.toString().replaceAll('+', '%20');
  return `otpauth://totp/${encodeURIComponent(issuer)}:${encodeURIComponent(accountName)}?${query}`;
};
