/*
 * Renders a list of two rows, focuses a button in one of them and checks that a footer that
 * appears and disappears leaves the focus there.
 */
import { render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { Button } from '../Button';
import { LongList } from './LongList';

vi.mock('@legendapp/list/react-native', () => import('#test/legendList'));

const NAMES = ['سامر', 'ليلى'];
const keyOf = (name: string) => name;
const renderItem = ({ item }: { item: string }) => <Button aria-label={item} />;

it('leaves the focus in its row when a footer comes or goes', () => {
  const draw = (footer?: string) => (
    <LongList placeKey="names" listKey="" rows={NAMES} keyOf={keyOf} renderItem={renderItem} footer={footer} />
  );
  const { rerender } = render(draw());
  const button = screen.getByRole('button', { name: 'ليلى' });
  button.focus();
  // The footer also switches the list's role off and on again. A row that was mounted anew would
  // lose its focused button.
  for (const footer of ['جارٍ التحميل', undefined]) {
    rerender(draw(footer));
    expect(document.activeElement).toBe(button);
  }
});
