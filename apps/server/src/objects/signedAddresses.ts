import { createHmac, randomBytes } from 'node:crypto';
import { sameText } from '../auth/sameText.ts';
import { perStore } from '../store/perStore.ts';

export const OBJECTS_PATH = '/objects';

/** Presigned URLs: they are their own permission until they expire, also after a restart. */
export const signedAddressesOf = perStore((store) => {
  const secret = store.remember('address_key', () => randomBytes(32).toString('base64url'));
  const signatureOf = (path: string, query: URLSearchParams) =>
    createHmac('sha256', secret).update(`${path}?${query}`).digest('base64url');

  return {
    sign: (origin: string, key: string, claims: Record<string, string | number>, expiresAt: number): string => {
      const path = `${OBJECTS_PATH}/${key}`;
      const query = new URLSearchParams({ ...claims, expires: String(expiresAt) });
      query.set('signature', signatureOf(path, query));
      return `${origin}${path}?${query}`;
    },
    /** The signed claims; undefined for an address that was made up, changed or has expired. */
    verify: (address: string): ({ key: string } & Partial<Record<string, string>>) | undefined => {
      const { pathname, searchParams: query } = new URL(address);
      const signature = query.get('signature') ?? '';
      query.delete('signature');
      if (!sameText(signature, signatureOf(pathname, query))) return undefined;
      if (Number(query.get('expires')) * 1000 <= Date.now()) return undefined;
      return { ...Object.fromEntries(query), key: pathname.slice(OBJECTS_PATH.length + 1) };
    },
  };
});
