import { render, screen } from '@testing-library/react';
import { Suspense } from 'react';
import { expect, it, vi } from 'vitest';
import { lazyPart, readAhead } from './lazyPart';

it('draws at once what was read ahead, and waits for what was not', async () => {
  const makePart = () => lazyPart(async () => ({ default: ({ name }: { name: string }) => <p>{name}</p> }));
  lazyPart<object>(() => Promise.reject(new Error('No network')));
  const Menu = makePart();
  await readAhead();
  const Dialog = makePart();
  render(
    <>
      <Suspense fallback="menu is awaited">
        <Menu name="menu" />
      </Suspense>
      <Suspense fallback="dialog is awaited">
        <Dialog name="dialog" />
      </Suspense>
    </>,
  );
  expect(document.body.textContent).toBe('menudialog is awaited');
  expect(await screen.findByText('dialog')).toBeDefined();
});

it('reads ahead also what a later screen brings', async () => {
  await readAhead();
  const load = vi.fn(async () => ({ default: () => null }));
  lazyPart(load);
  await vi.waitFor(() => expect(load).toHaveBeenCalledOnce());
});
