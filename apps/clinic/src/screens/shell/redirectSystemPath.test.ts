/*
 * Checks how addresses from outside become pages: which are kept, replaced or answered with null,
 * and when the answer arrives. An initial address is answered at once, a later one may first have
 * to wait for unsaved input. The module that applies transfer actions is mocked, so the tests see
 * only which action was requested.
 */
import { expect, it, vi } from 'vitest';
import { toasts$ } from '#/components/toast';
import { answerForInput } from '#/library/unsavedInput';
import { redirectSystemPath, withoutSecrets } from './redirectSystemPath';

const applyTransferNotificationAction = vi.hoisted(() => vi.fn());
vi.mock('#/library/links/applyTransferNotificationAction', () => ({ applyTransferNotificationAction }));

it.each([
  ['quorvelane:///patients/7/transactions?startDate=2026-12-01', '/patients/7/transactions?startDate=2026-12-01'],
  ['quorvelane:///appointments?new=appointment', '/appointments?new=appointment'],
  ['quorvelane:///auth', '/auth'],
  ['quorvelane://expo-sharing', '/patients'],
  ['quorvelane://?kind=widget&id=3', '/appointments'],
  ['quorvelane:///appointments?day=2026-12-24', '/appointments?day=2026-12-24'],
  ['/patients/7/treatments?x=1', '/patients/7/treatments?x=1'],
  ['https://app.example/auth/sign-in', '/auth/sign-in'],
  ['quorvelane://auth/callback#access_token=a&refresh_token=b', null],
  ['/auth/callback?error_code=x', null],
  ['quorvelane://auth/other', '/other'],
  ['http://[', '/'],
])('redirects %s to %s', async (path, expected) => {
  // Compared without await: the initial address must give a plain value, not a promise.
  expect(redirectSystemPath({ path, initial: true })).toBe(expected);
  expect(await redirectSystemPath({ path, initial: false })).toBe(expected);
});

it('follows a link only once unsaved input is saved or discarded, unless it is kept as a draft', async () => {
  const path = '/patients/7/documents';
  // This input outlives its page, so following the link must not wait for it.
  const forgetDraft = answerForInput(() => true, { outlivesPage: true });
  expect(await redirectSystemPath({ path, initial: false })).toBe(path);
  forgetDraft();
  const closeForm = answerForInput(() => true);
  const followed = vi.fn();
  const following = Promise.resolve(redirectSystemPath({ path, initial: false })).then(followed);
  // The toast shows that the input has held the link back. Only then does it mean something that
  // the link wasn't followed yet.
  await vi.waitFor(() => expect(toasts$.peek()).toHaveLength(1));
  expect(followed).not.toHaveBeenCalled();
  // Withdraws the form's answer, which lets the pending promise resolve with the path.
  closeForm();
  await following;
  expect(followed).toHaveBeenCalledWith(path);
});

it('removes tokens from logged addresses', () => {
  // The value of token_hash and the whole fragment are replaced, while the harmless parameter next
  // survives.
  const address = 'quorvelane://auth/callback?token_hash=one&next=/a#access_token=two';
  expect(withoutSecrets(address)).toBe('quorvelane://auth/callback?token_hash=…&next=/a#…');
});

// The action may arrive as the host (two slashes) or as the path (three slashes, or a relative
// address).
it.each([
  ['quorvelane://transfers-pause', 'pause'],
  ['quorvelane:///transfers-pause', 'pause'],
  ['/transfers-resume', 'resume'],
])('runs the action of %s without changing the screen', async (path, action) => {
  // The mock is shared by the three cases, so calls are reset before counting. The rejection
  // stands for a failed action, which must not change the answer.
  applyTransferNotificationAction.mockReset().mockRejectedValue(new Error('no network'));
  expect(redirectSystemPath({ path, initial: true })).toBeNull();
  // The action's module is imported dynamically, so the call comes after null was returned.
  await vi.waitFor(() => expect(applyTransferNotificationAction).toHaveBeenCalledExactlyOnceWith(action));
});
