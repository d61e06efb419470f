/*
 * Covers the life of a promised question with the same host mounted twice: no host, an answered
 * question, and a host that leaves while its question is open.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { act } from 'react';
import { expect, it } from 'vitest';
import { promiseRender } from './promiseRender';

const AskName = ({ hint, resolve }: { hint: string; resolve: (name: string) => void }) => (
  <button type="button" onClick={() => resolve(`${hint}!`)}>
    {hint}
  </button>
);

it('renders in one of several hosts, and resolves to null when that is unmounted', async () => {
  const [askName, Host] = promiseRender(AskName);
  expect(await askName({ hint: 'nobody' })).toBeNull();

  const lower = render(<Host />);
  const upper = render(<Host />);
  const ask = (hint: string) => {
    // The promise is carried out in an object: returned from the callback, it would make `act`
    // wait for an answer that only a later click gives.
    const answer = { promise: Promise.resolve<string | null>(null) };
    act(() => {
      answer.promise = askName({ hint });
    });
    return answer.promise;
  };
  const first = ask('first');
  fireEvent.click(screen.getByRole('button', { name: 'first' }));
  expect(await first).toBe('first!');
  expect(screen.queryByRole('button')).toBeNull();

  const second = ask('second');
  screen.getByRole('button', { name: 'second' });
  // The lower host doesn't take over the open question: it is given up with null.
  upper.unmount();
  expect(await second).toBeNull();
  expect(screen.queryByRole('button')).toBeNull();
  lower.unmount();
});
