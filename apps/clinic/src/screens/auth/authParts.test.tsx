/*
 * Tests how the contact field treats text direction, inside a real AuthForm. One case checks the
 * field's dir attribute for digits, the other the value that reaches onSubmit.
 */
import { cleanup, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { AuthForm, ContactField } from './authParts';

afterEach(cleanup);

it('keeps the groups of a phone number in their order when it is typed in Arabic digits', async () => {
  render(
    <AuthForm onSubmit={() => undefined} submitLabel="متابعة" submitTestID="submit">
      <ContactField />
    </AuthForm>,
  );
  const field = screen.getByTestId('email-or-phone-input');
  await userEvent.type(field, '٠٩٤٤ ١٢٣ ٤٥٦');
  // Left to itself, a browser takes the direction of the page for a text without letters.
  expect(field.getAttribute('dir')).toBe('ltr');
});

it('removes the invisible direction marks of a pasted address', async () => {
  const onSubmit = vi.fn();
  render(
    <AuthForm onSubmit={onSubmit} submitLabel="متابعة" submitTestID="submit">
      <ContactField />
    </AuthForm>,
  );
  const user = userEvent.setup();
  await user.click(screen.getByTestId('email-or-phone-input'));
  // U+2066 and U+2069 open and close a left-to-right isolate. They are invisible, yet would make
  // the address a different string.
  await user.paste('\u2066hala@clinic.test\u2069');
  await user.click(screen.getByTestId('submit'));
  // Before the submission there is no first call, so the optional chaining yields undefined and
  // waitFor tries again.
  await waitFor(() => expect(onSubmit.mock.calls[0]?.[0]).toEqual({ email_or_phone: 'hala@clinic.test' }));
});
