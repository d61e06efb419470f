import type { ClientHeaders } from '../../http/clientHeaders.ts';

/** A web build from before people were told whose saved week theirs replaced. */
export const OLD_BUILD = {
  buildId: '7c1e90ab34d2f658',
  capabilities: ['whole_transactions', 'packed_uploads', 'grouped_refusals'],
};

const app = (os: string, model: string, copy: ClientHeaders): ClientHeaders => ({
  ...copy,
  device: { kind: 'phone', os, model, client: 'Quorvelane' },
});
const browser = (client: string, copy: ClientHeaders): ClientHeaders => ({
  variant: 'web',
  version: '0.1.0',
  ...copy,
  device: { kind: 'computer', os: 'Windows', client },
});

/** What runs on the devices of other clinics: mostly the newest version, and some that nobody has updated for long. */
export const COPIES: readonly ClientHeaders[] = [
  browser('Chrome', {}),
  app('Android', 'SM-A556B', { variant: 'android-play', version: '0.1.0', build: '12' }),
  browser('Edge', {}),
  app('Android', 'SM-A155F', { variant: 'android-play', version: '0.0.9', build: '9' }),
  browser('Firefox', {}),
  app('Android', 'SM-S921B', { variant: 'android-play', version: '0.1.0', build: '13' }),
  browser('Chrome', { build: OLD_BUILD.buildId, bundle: OLD_BUILD.buildId }),
  app('iOS', 'iPhone 13', { variant: 'ios', version: '0.0.9', build: '4' }),
  app('Android', 'SM-A057F', { variant: 'android-standalone', version: '0.1.0', build: '12' }),
  app('Android', 'SM-J600F', { variant: 'android-standalone', version: '0.0.8', build: '7' }),
  browser('Safari', {}),
  // From before they said which version they are.
  app('Android', 'SM-J500H', { variant: 'android-standalone' }),
];
