type AmrEntry = { method: string; timestamp: number };
/** How a session was authenticated: its level, and each method with the time of its use, in seconds since 1970. */
export type AssuranceClaims = { aal: 'aal1' | 'aal2'; amr: readonly AmrEntry[] };

export const NO_ASSURANCE: AssuranceClaims = { aal: 'aal1', amr: [] };

/** All other methods count as a second factor. */
export const FIRST_FACTOR_AMR_METHODS: readonly string[] = [
  'password',
  'oauth',
  'otp',
  'magiclink',
  'email',
  'sso',
  'anonymous',
];

export const decodeBase64Url = (text: string): string => {
  const bytes = Uint8Array.from(atob(text.replaceAll('-', '+').replaceAll('_', '/')), (letter) => letter.charCodeAt(0));
  return new TextDecoder().decode(bytes);
};

const toAmrEntry = (entry: unknown): AmrEntry[] => {
  const { method, timestamp } = (entry ?? {}) as Partial<AmrEntry>;
  return typeof method === 'string' && Number.isFinite(timestamp) ? [{ method, timestamp: Number(timestamp) }] : [];
};

/** Reads an access token without verifying it. One that can't be read counts as signed in without a second factor. */
export const readAssuranceClaims = (token: string): AssuranceClaims => {
  try {
    const { aal, amr } = JSON.parse(decodeBase64Url(token.split('.')[1] ?? ''));
    return { aal: aal === 'aal2' ? 'aal2' : 'aal1', amr: Array.isArray(amr) ? amr.flatMap(toAmrEntry) : [] };
  } catch {
    return NO_ASSURANCE;
  }
};

/** Whether a second factor was given, and recently enough. One with a time in the future doesn't count. */
export const amrFreshness = ({
  amr,
  maxAgeSeconds,
  now,
}: {
  amr: AssuranceClaims['amr'];
  maxAgeSeconds: number;
  now: Date;
}): 'fresh' | 'stale' | 'absent' => {
  const shown = amr.filter(({ method }) => !FIRST_FACTOR_AMR_METHODS.includes(method));
  if (shown.length === 0) return 'absent';
  const age = Math.floor(now.getTime() / 1000) - Math.max(...shown.map(({ timestamp }) => timestamp));
  return age >= 0 && age <= maxAgeSeconds ? 'fresh' : 'stale';
};
