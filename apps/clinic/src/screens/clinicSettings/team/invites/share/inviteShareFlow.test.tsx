/*
 * Walks through the sharing of an invitation as a user would: answer where the invited person is,
 * pass the installation step if they are nearby, then share the code or contact. The component
 * runs in a test clinic, with the server's code regeneration replaced by a mock and the reader
 * fixed as female, which decides the Arabic verb forms expected below. Each test starts with
 * show(), which renders one invitation and returns the callbacks and the presses for it.
 */
import { HOUR_MS } from '@quorvelane/domain/durations';
import { screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import type { InviteRow } from '../inviteRow';
import { InviteShareFlow } from './InviteShareFlow';

/**
 * vi.mock is moved above the imports, so the mock function it uses has to be created by vi.hoisted
 * to exist by then.
 */
const server = vi.hoisted(() => ({ regenerateCode: vi.fn() }));
vi.mock('#/library/api/trpc', () => ({
  trpc: { invite: { regenerateCode: { mutate: server.regenerateCode } } },
}));
vi.mock('#/library/user/useReaderGender', () => ({ useReaderGender: () => 'female' }));

/**
 * Reads the mocked clock at the time of the call, so codes are made inside the tests and not once
 * at the top.
 */
const inHours = (hours: number) => new Date(Date.now() + hours * HOUR_MS).toISOString();
const code = () => ({ code: '48207316', code_expires_at: inHours(1) });
const expiredCode = () => ({ code: '11112222', code_expires_at: inHours(-1) });

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  // The clock jumps between presses, so that none counts as a double tap.
  let now = Date.now();
  // Every reading moves the clock by 600 ms. A code with one hour left would therefore last for
  // about 6000 readings, far more than a test should need.
  vi.spyOn(Date, 'now').mockImplementation(() => (now += 600));
  // Also drops answers queued with a "Once" method that an earlier test left unused.
  server.regenerateCode.mockReset();
  clinic = await openTestClinic();
});
afterEach(async () => {
  await clinic.close();
  // Brings back the real Date.now, from which the next beforeEach takes its starting time.
  vi.restoreAllMocks();
});

const show = async (invite: Partial<InviteRow>) => {
  const ends = { onDone: vi.fn(), onMinted: vi.fn() };
  // The given fields come last and override these defaults. The row has just what the tests need,
  // hence the cast to InviteRow below.
  const row = { id: 'invite', invited_name: 'هالة', invited_title: 'dr', invited_gender: 'female', ...invite };
  const user = await clinic.show(
    <InviteShareFlow {...ends} invite={row as InviteRow} organizationId="clinic" initialFocusRef={{ current: null }} />,
  );
  const press = (testId: string) => user.click(screen.getByTestId(testId));
  return {
    ...ends,
    press,
    goTo: async (presence: string) => {
      await press(`invitee-presence-${presence}`);
      await press('share-next');
    },
  };
};
const chosenDevice = () => screen.getByRole('radio', { checked: true }).textContent;

it('skips the installation for somebody who is elsewhere, and goes back to the question', async () => {
  const { press, goTo, onDone } = await show(code());
  expect(screen.queryByTestId('share-back')).toBeNull();
  expect(screen.getByTestId<HTMLButtonElement>('share-next').disabled).toBe(true);
  await goTo('later');
  expect(screen.getByTestId('invite-message').textContent).toContain('48207316');
  await press('share-back');
  expect(screen.getByTestId('invitee-presence-later').getAttribute('aria-checked')).toBe('true');
  await press('share-next');
  await press('share-done');
  expect(onDone).toHaveBeenCalledOnce();
  // Each time the user leaves the question the answer is tracked, so confirming the same one again
  // after going back gives a second, equal event.
  const presence = ['team:invite_handoff_presence', { inviteId: 'invite', kind: 'code', presence: 'later' }];
  expect(clinic.track.mock.calls).toEqual([presence, presence]);
});

it('preselects the device by the latest answer', async () => {
  const { press, goTo } = await show(code());
  await goTo('nearby-computer');
  expect(chosenDevice()).toBe('الكمبيوتر');
  await press('share-next');
  expect(screen.getByTestId('invite-code').textContent).toContain('48207316');
  // The first press returns from the code to the installation step, the second to the question.
  await press('share-back');
  await press('share-back');
  await goTo('nearby-mobile');
  expect(chosenDevice()).toBe('الهاتف أو اللوحي');
});

it('shows somebody who is present with which address to sign up', async () => {
  const { press, goTo } = await show({ invited_email: 'hala@clinic.test', invited_phone: '963944111222' });
  await goTo('nearby-mobile');
  await press('share-next');
  screen.getByText(
    /^اطلبي من الدكتورة هالة أن تُنشئ .* البريد الإلكتروني أو رقم الهاتف التالي، ثم تختار .* وستظهر لها الدعوة:$/,
  );
  screen.getByText('hala@clinic.test');
  // The number is shown in its local form, 963944111222 as 0944 111 222, between marks that keep
  // it left to right within Arabic text.
  screen.getByText('\u20660944 111 222\u2069');
});

it('sends no expired code, but a new one as soon as there is one', async () => {
  const { press, goTo, onMinted } = await show(expiredCode());
  await goTo('later');
  expect(screen.queryByTestId('invite-message')).toBeNull();

  server.regenerateCode.mockRejectedValueOnce({ data: { code: 'FORBIDDEN' } });
  await press('invite-new-code');
  expect((await screen.findByRole('alert')).textContent).toContain('لا تملكينها');

  const made = { code: '99998888', codeExpiresAt: inHours(2) };
  server.regenerateCode.mockResolvedValueOnce(made);
  await press('invite-new-code');
  expect((await screen.findByTestId('invite-message')).textContent).toContain('99998888');
  expect(screen.queryByRole('alert')).toBeNull();
  // The refused first attempt must not be reported: onMinted gets only the code that was really
  // made.
  expect(onMinted.mock.calls).toEqual([[made]]);
  // The new code has two hours left, so there is no reason yet to make another.
  expect(screen.getByTestId('invite-new-code').getAttribute('aria-disabled')).toBe('true');
});
