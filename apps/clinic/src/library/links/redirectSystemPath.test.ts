import { expect, it } from 'vitest';
import { redirectSystemPath, withoutSecrets } from './redirectSystemPath';

it.each([
  ['quorvelane:///appointments?day=2026-12-24', '/appointments?day=2026-12-24'],
  ['/patients/7/treatments?x=1', '/patients/7/treatments?x=1'],
  ['https://app.example/auth/sign-in', '/auth/sign-in'],
  ['quorvelane://auth/callback#access_token=a&refresh_token=b', null],
  ['/auth/callback?error_code=x', null],
  ['quorvelane://auth/other', '/other'],
  ['http://[', '/'],
])('leads %s to %s', (path, expected) => {
  expect(redirectSystemPath({ path, initial: false })).toBe(expected);
});

it('keeps sessions out of what is logged', () => {
  const address = 'quorvelane://auth/callback?token_hash=one&next=/a#access_token=two';
  expect(withoutSecrets(address)).toBe('quorvelane://auth/callback?token_hash=…&next=/a#…');
});
