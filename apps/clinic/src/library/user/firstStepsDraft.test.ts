/*
 * Switches between two users by setting the session, and checks that the draft follows its user
 * and can be erased.
 */
import { afterAll, expect, it } from 'vitest';
import { createId } from '#/utils/createId';
import { type AuthSession, session$ } from '../session/state';
import { forgetUserMemories } from '../storage/userMemory';
import { firstStepsDraft$ } from './firstStepsDraft';

const session = session$.peek();
afterAll(() => session$.set(session));
const signIn = (id: string) => session$.set({ user: { id } } as AuthSession);

it("waits for its own user, and goes with the rest of the user's data when somebody else signs out", () => {
  // Fresh ids, so that no draft stored earlier can answer.
  const [lina, huda] = [createId(), createId()];
  const draft = { step: 'basics' };
  signIn(lina);
  firstStepsDraft$.set(draft);
  signIn(huda);
  expect(firstStepsDraft$.get()).toBeNull();
  signIn(lina);
  expect(firstStepsDraft$.get()).toEqual(draft);
  // Erasing must go by the given id, since somebody else is signed in.
  signIn(huda);
  forgetUserMemories(lina);
  signIn(lina);
  expect(firstStepsDraft$.get()).toBeNull();
});
