export const DEVICE_LINK_QR_PREFIX = 'quorvelane-link';
/** As long as the real one: another length would change the pattern, and give the decoy away. */
const DECOY_PREFIX = 'quorvelane-demo';
if (DECOY_PREFIX.length !== DEVICE_LINK_QR_PREFIX.length)
  throw new Error('decoy prefix must match the real prefix length');
const VERSION = '1';
const DECOY_LENGTH = 22;
const ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_';

export type DeviceLinkQrPayload = {
  /** Who shows the code: a device that wants to be signed in, or one that is and invites another. */
  kind: 'new_device' | 'signed_in_device';
  id: string;
  qrSecret: string;
};

export type DeviceLinkQrDecodeResult =
  { ok: true; payload: DeviceLinkQrPayload } | { ok: false; reason: 'foreign' | 'unsupported' | 'malformed' };

const letters = { new_device: 'n', signed_in_device: 's' } as const;
const kinds: Readonly<Record<string, DeviceLinkQrPayload['kind']>> = { n: 'new_device', s: 'signed_in_device' };

export const encodeDeviceLinkQr = ({ kind, id, qrSecret }: DeviceLinkQrPayload): string =>
  [DEVICE_LINK_QR_PREFIX, VERSION, letters[kind], id, qrSecret].join(':');

const isToken = (text: string | undefined): text is string => /^[\w-]{16,128}$/.test(text ?? '');

export const decodeDeviceLinkQr = (text: string): DeviceLinkQrDecodeResult => {
  const [prefix, version, letter = '', id, qrSecret, ...rest] = text.trim().split(':');
  if (prefix !== DEVICE_LINK_QR_PREFIX) return { ok: false, reason: 'foreign' };
  if (version !== VERSION) return { ok: false, reason: 'unsupported' };
  const kind = Object.hasOwn(kinds, letter) ? kinds[letter] : undefined;
  if (!kind || rest.length > 0 || !isToken(id) || !isToken(qrSecret)) return { ok: false, reason: 'malformed' };
  return { ok: true, payload: { kind, id, qrSecret } };
};

const anyText = () =>
  Array.from({ length: DECOY_LENGTH }, () => ALPHABET[Math.floor(Math.random() * ALPHABET.length)]).join('');

/** A code that is shown faintly until the user asks for the real one; every scanner refuses it. */
export const createDecoyDeviceLinkQr = (): string => [DECOY_PREFIX, VERSION, 'n', anyText(), anyText()].join(':');
