import { render, screen } from '@testing-library/react';
import { Suspense } from 'react';
import { expect, it } from 'vitest';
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
