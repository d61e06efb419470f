import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it } from 'vitest';
import { AuthForm, ContactField } from './authParts';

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
