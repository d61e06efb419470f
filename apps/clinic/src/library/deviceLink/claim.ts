import { sha256 } from '#/utils/sha256';

/** Binds a link request to the device that opened it: the server hears the hash first, and the secret later. */
export type DeviceLinkClaim = { claimSecret: string; claimHash: string };

export const createDeviceLinkClaim = async (): Promise<DeviceLinkClaim> => {
  const bytes = crypto.getRandomValues(new Uint8Array(32));
  const claimSecret = btoa(String.fromCharCode(...bytes))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
    .replace(/=+$/, '');
  return { claimSecret, claimHash: await sha256(claimSecret) };
};
