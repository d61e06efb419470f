/*
 * Operates the menu by keyboard alone, as a user would: it checks that a busy menu keeps the focus
 * without opening, and that the same keys choose the same entry at every opening.
 */
import { act, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import Archive from 'lucide-react-native/icons/archive';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, expect, it, vi } from 'vitest';
import { isMouseDrivenUi$ } from '#/library/theme/scaling';
import { windowMetrics } from '#test/windowMetrics';
import { ActionsMenu } from './ActionsMenu';

// The setting is shared by the whole module, so a test that turns it on would otherwise affect the
// next one.
afterEach(() => act(() => isMouseDrivenUi$.set(false)));

it('keeps the focus while it is busy, but can’t be opened', async () => {
  const user = userEvent.setup();
  const actions = [{ id: 'archive', label: 'أرشفة', icon: Archive, onPress: vi.fn() }];
  const menu = (isBusy: boolean) => <ActionsMenu place="row" actions={actions} isBusy={isBusy} testID="menu" />;
  const { rerender } = render(menu(false));
  await user.tab();
  rerender(menu(true));
  expect(document.activeElement).toBe(screen.getByTestId('menu'));
  // The button isn't disabled while busy, which could cost it the focus; it merely has no press
  // handler.
  await user.keyboard('{Enter}');
  expect(screen.getByTestId('menu').getAttribute('aria-expanded')).toBe('false');
});

it('answers the same keys with the same entry, each time that it opens', async () => {
  isMouseDrivenUi$.set(true);
  const user = userEvent.setup();
  const chosen: string[] = [];
  const actions = ['واتساب', 'أرشفة'].map((id) => ({ id, label: id, icon: Archive, onPress: () => chosen.push(id) }));
  // With initial metrics the provider renders its children at once instead of waiting for a
  // measurement.
  render(
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <ActionsMenu place="row" actions={actions} testID="menu" />
    </SafeAreaProvider>,
  );
  await user.tab();
  // In each round the first Enter opens the menu and the last one chooses. The third round repeats
  // the first after the second entry was chosen, so it would fail if the menu remembered its last
  // position. Nothing tabs in between: the focus has to return to the button by itself.
  for (const keys of ['{Enter}{Enter}', '{Enter}{ArrowDown}{Enter}', '{Enter}{Enter}']) await user.keyboard(keys);
  expect(chosen).toEqual(['واتساب', 'أرشفة', 'واتساب']);
});
