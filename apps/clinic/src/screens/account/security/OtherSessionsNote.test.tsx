/*
 * Renders the note with sessions whose user has no factor, an unverified one or a verified one,
 * and checks that only the verified factor hides it.
 */
import { render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { session$ } from '#/library/session/state';
import { makeSession } from '#/library/session/testSession';
import { OtherSessionsNote } from './dialogParts';

it.each([
  ['has none', [], true],
  ['has begun to add one', ['unverified'], true],
  ['has one: the other sessions have shown it', ['verified'], false],
])('warns that other sessions end only before the first second factor: the account %s', (_, statuses, isTold) => {
  const session = makeSession('rana');
  // The session has to be set before rendering, as the note takes no props.
  session$.set({ ...session, user: { ...session.user, factors: statuses.map((status) => ({ status })) } } as never);
  render(<OtherSessionsNote />);
  expect(screen.queryByTestId('other-sessions-note') !== null).toBe(isTold);
});
