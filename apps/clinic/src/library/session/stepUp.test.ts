/*
 * Checks that simultaneous requests for a second factor share one challenge, and that a refused
 * operation is repeated once after it. Each test registers a fake challenge with `offerStepUp` and
 * keeps its remover in `withdraw`, which runs afterwards because the list of challenges belongs to
 * the module and outlasts the test.
 */
import { AuthApiError } from '@supabase/auth-js';
import { TRPCClientError } from '@trpc/client';
import { afterEach, expect, it, vi } from 'vitest';
import { changeWithStepUp, offerStepUp, requestStepUp, StepUpDismissedError, withStepUp } from './stepUp';

/**
 * `assuranceReasonOf` reads the reason from `data`; without an argument it is undefined, and the
 * refusal counts as an ordinary one.
 */
const refusal = (assuranceReason?: string) =>
  Object.assign(new TRPCClientError('refused'), { data: { code: 'FORBIDDEN', assuranceReason } });

let withdraw = () => {};
afterEach(() => withdraw());

it('shows one challenge for simultaneous requests, and a new one afterwards', async () => {
  const answers: ((isVerified: boolean) => void)[] = [];
  const ask = vi.fn(() => new Promise<boolean>((resolve) => answers.push(resolve)));
  withdraw = offerStepUp(ask);
  const both = Promise.all([requestStepUp({ reason: 'أولًا' }), requestStepUp({ reason: 'ثانيًا' })]);
  answers[0]?.(true);
  expect(await both).toEqual([true, true]);
  expect(ask).toHaveBeenCalledExactlyOnceWith({ reason: 'أولًا' });
  void requestStepUp();
  expect(ask).toHaveBeenCalledTimes(2);
  // Settles the second challenge: an unanswered one would stay in `pending`, and the next test
  // would share it.
  answers[1]?.(false);
});

it('repeats an action once after the second factor, and gives up when it is not shown', async () => {
  const ask = vi.fn(async () => true);
  withdraw = offerStepUp(ask);
  const once = vi.fn(async () => 'done').mockRejectedValueOnce(refusal('mfa_stale'));
  expect(await withStepUp(once)).toBe('done');
  const always = vi.fn(() => Promise.reject(refusal('mfa_stale')));
  await expect(withStepUp(always)).rejects.toThrow('refused');
  // The first run and its repetition: the second refusal is passed on without another challenge.
  expect(always).toHaveBeenCalledTimes(2);

  ask.mockResolvedValue(false);
  await expect(withStepUp(() => Promise.reject(refusal('mfa_required')))).rejects.toThrow(StepUpDismissedError);
});

it('asks for no second factor when an action was refused for another reason', async () => {
  const ask = vi.fn(async () => true);
  withdraw = offerStepUp(ask);
  await expect(withStepUp(() => Promise.reject(refusal()))).rejects.toThrow('refused');
  expect(ask).not.toHaveBeenCalled();
});

it('repeats a refused change of the account after the second factor', async () => {
  const ask = vi.fn(async () => true);
  withdraw = offerStepUp(ask);
  const refused = { error: new AuthApiError('refused', 403, 'reauthentication_needed') };
  const change = vi.fn(async (): Promise<{ error: AuthApiError | null }> => ({ error: null }));
  expect(await changeWithStepUp(change.mockResolvedValueOnce(refused))).toEqual({ error: null });
  ask.mockResolvedValue(false);
  expect(await changeWithStepUp(change.mockResolvedValueOnce(refused))).toBe(refused);
  // Two calls for the change that was verified, one for the change whose challenge was closed.
  expect(change).toHaveBeenCalledTimes(3);
});
