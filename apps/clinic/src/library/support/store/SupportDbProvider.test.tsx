/*
 * Renders the provider with a fake store module that logs when stores are opened and closed. A
 * child component reads the context and logs if it ever sees another user's store. The log is
 * compared as a whole at the end, so a missing close, a wrong order or a foreign store fails the
 * test.
 */
import { act, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { isSupportInboxEnabled$ } from '#/library/flags/featureFlags';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import type { SupportDb } from './createSupportDb';
import { useSupportDb } from './SupportDbContext';
import { SupportDbProvider } from './SupportDbProvider';

const events: string[] = [];
const openSupportDb = vi.fn((userId: string, enabled: boolean) => {
  const name = `${userId} ${enabled}`;
  events.push(`open ${name}`);
  return { db: { name } as unknown as SupportDb, close: () => void events.push(`close ${name}`) };
});

function Screen({ userId }: { userId: string }) {
  const db = useSupportDb() as { name: string } | null;
  // After a change of user, React renders once before the effect replaces the store. The provider
  // must give null in that render, or this entry would appear.
  if (db && !db.name.startsWith(userId)) events.push(`${userId} sees ${db.name}`);
  return <p>{db?.name ?? 'none'}</p>;
}

const Application = ({ userId, isLoaded = true }: { userId: string; isLoaded?: boolean }) => (
  <UserProvider value={{ userId } as UserContextValue}>
    <SupportDbProvider store={isLoaded ? { openSupportDb } : undefined}>
      <Screen userId={userId} />
    </SupportDbProvider>
  </UserProvider>
);

it('gives each user a store of their own, and another one when the inbox is switched', () => {
  isSupportInboxEnabled$.set(true);
  const { rerender, unmount } = render(<Application userId="rana" isLoaded={false} />);
  expect(screen.getByText('none')).toBeDefined();
  rerender(<Application userId="rana" />);
  expect(screen.getByText('rana true')).toBeDefined();
  // Another tab signs in somebody else, without a sign-out here.
  rerender(<Application userId="sami" />);
  expect(screen.getByText('sami true')).toBeDefined();
  // The user stays the same; the flag alone closes the store and opens another.
  act(() => isSupportInboxEnabled$.set(false));
  expect(screen.getByText('sami false')).toBeDefined();
  unmount();
  expect(events).toEqual([
    'open rana true',
    'close rana true',
    'open sami true',
    'close sami true',
    'open sami false',
    'close sami false',
  ]);
});
