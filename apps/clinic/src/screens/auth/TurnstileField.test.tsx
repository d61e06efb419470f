/*
 * Tests the captcha field inside a real form and on the forgotten-password page. The captcha
 * widget is replaced by a button that delivers a new numbered token on each press, which makes
 * reuse visible. The environment's captcha settings switch the field on for a test and are reset
 * afterwards.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { EnhancedForm } from '#/components/forms/fieldKit/EnhancedForm';
import { useSubmitProps } from '#/components/forms/fieldKit/useSubmitProps';
import { env$ } from '#/library/environment/environment';
import { ForgotPasswordScreen } from './ForgotPasswordScreen';
import { captchaOptions, TurnstileField } from './TurnstileField';

const auth = vi.hoisted(() => ({ resetPasswordForEmail: vi.fn(async () => ({ error: null })) }));
vi.mock('#/library/session/supabase', () => ({ supabase$: { peek: () => ({ auth }) } }));

/**
 * Counts across the whole file and isn't reset between tests. The mock reads it only on a press,
 * when it has long been initialized.
 */
let delivered = 0;
vi.mock('#/device/captcha', () => ({
  Captcha: ({ siteKey, onToken }: { siteKey: string; onToken: (token: string) => void }) => (
    <button type="button" aria-label="I am no machine" onClick={() => onToken(`${siteKey}-${++delivered}`)} />
  ),
}));

const Send = () => <button type="button" aria-label="Send" onClick={useSubmitProps().onPress} />;
/**
 * Passes the form's token through captchaOptions, so the spy receives what the auth client would
 * get as options.
 */
const renderForm = (onSubmit: (options: object) => void) =>
  render(
    <EnhancedForm onSubmit={({ captchaToken }) => onSubmit(captchaOptions(captchaToken))}>
      <TurnstileField name="captchaToken" />
      <Send />
    </EnhancedForm>,
  );

// env$ is shared by the tests, so a captcha left on would change the next one.
afterEach(() => env$.assign({ captchaEnabled: false, turnstileSiteKey: undefined }));

it('shows no captcha and sends no token where the service has none', async () => {
  const sent = vi.fn();
  renderForm(sent);
  expect(screen.queryByLabelText('I am no machine')).toBeNull();
  await userEvent.click(screen.getByLabelText('Send'));
  // An empty object, not a captchaToken key holding undefined.
  expect(sent).toHaveBeenCalledExactlyOnceWith({});
});

it('submits only with a token, and sends each token once', async () => {
  env$.assign({ captchaEnabled: true, turnstileSiteKey: 'key' });
  const sent = vi.fn();
  renderForm(sent);
  const send = () => userEvent.click(screen.getByLabelText('Send'));
  // No token yet: the field's required check stops the submission.
  await send();
  expect(sent).not.toHaveBeenCalled();
  await userEvent.click(screen.getByLabelText('I am no machine'));
  await send();
  // The first submission used up key-1 and emptied the field, so this second press must send
  // nothing.
  await send();
  expect(sent.mock.calls).toEqual([[{ captchaToken: 'key-1' }]]);
  await userEvent.click(screen.getByLabelText('I am no machine'));
  await send();
  expect(sent).toHaveBeenLastCalledWith({ captchaToken: 'key-2' });
});

it('also guards the code for a forgotten password', async () => {
  env$.assign({ captchaEnabled: true, turnstileSiteKey: 'key' });
  render(<ForgotPasswordScreen />);
  await userEvent.type(screen.getByTestId('forgot-password-email-input'), 'rana@example.com');
  await userEvent.click(screen.getByLabelText('I am no machine'));
  await userEvent.click(screen.getByTestId('forgot-password-submit-button'));
  // Built from the counter because its value depends on how many presses earlier tests made.
  const token = expect.objectContaining({ captchaToken: `key-${delivered}` });
  expect(auth.resetPasswordForEmail).toHaveBeenCalledExactlyOnceWith('rana@example.com', token);
});
