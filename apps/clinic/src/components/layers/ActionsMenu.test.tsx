import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import Archive from 'lucide-react-native/icons/archive';
import { expect, it, vi } from 'vitest';
import { ActionsMenu } from './ActionsMenu';

it('keeps the focus while it is busy, but can’t be opened', async () => {
  const user = userEvent.setup();
  const actions = [{ id: 'archive', label: 'أرشفة', icon: Archive, onPress: vi.fn() }];
  const menu = (isBusy: boolean) => <ActionsMenu place="row" actions={actions} isBusy={isBusy} testID="menu" />;
  const { rerender } = render(menu(false));
  await user.tab();
  rerender(menu(true));
  expect(document.activeElement).toBe(screen.getByTestId('menu'));
  await user.keyboard('{Enter}');
  expect(screen.getByTestId('menu').getAttribute('aria-expanded')).toBe('false');
});
