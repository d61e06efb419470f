/*
 * Checks that the section asks for a reload even when deleting a passkey fails, with the client
 * module and the alert replaced by mocks.
 */
import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { PasskeySection } from './PasskeySection';

const service = vi.hoisted(() => ({ deletePasskey: vi.fn() }));
vi.mock('#/library/session/passkeys/passkeyClient', () => service);
// The mock presses the last button of an alert at once, so the confirmation is accepted without a
// dialog on the screen.
vi.mock('#/device/alert', () => ({
  showAlert: (_title: string, _text: string, buttons: { onPress?: () => void }[]) => buttons.at(-1)?.onPress?.(),
}));

it('reads the passkeys anew when one could not be deleted: it may be gone already', async () => {
  service.deletePasskey.mockRejectedValue(new Error('Passkey not found'));
  const reload = vi.fn();
  render(<PasskeySection passkeys={[{ id: 'a', friendly_name: 'هاتفي' }]} reload={reload} onOpen={vi.fn()} />);
  await userEvent.click(screen.getByRole('button', { name: /^حذف مفتاح المرور/ }));
  await waitFor(() => expect(reload).toHaveBeenCalledOnce());
  expect(service.deletePasskey).toHaveBeenCalledWith('a');
});
