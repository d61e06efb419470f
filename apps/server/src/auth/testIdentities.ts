import type { Provider } from './identities.ts';

export type TestIdentity = { provider: Provider; subject: string; email: string; name: string | null };

/** Who can be chosen in place of a real account with Google or Apple. */
export const testIdentities: readonly TestIdentity[] = [
  // The owner of the demonstration clinic, found by her address.
  { provider: 'google', subject: 'google-owner', email: 'owner@demo.quorvelane.test', name: 'رنا الحلبي' },
  { provider: 'google', subject: 'google-layla', email: 'layla@gmail.test', name: 'ليلى نصّار' },
  { provider: 'google', subject: 'google-yousef', email: 'yousef@gmail.test', name: 'يوسف القباني' },
  { provider: 'apple', subject: 'apple-layla', email: 'layla@icloud.test', name: 'ليلى نصّار' },
  { provider: 'apple', subject: 'apple-hidden', email: 'k7x2m9qd4w@privaterelay.appleid.com', name: null },
];
