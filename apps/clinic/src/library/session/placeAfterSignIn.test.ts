/*
 * Checks which pages are kept for the return after a sign-in, and which of their parameters
 * survive.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { forgetPlace, keptPlace, rememberPlace } from './placeAfterSignIn';
import { lastAuthenticatedUserId$ } from './state';

// Whoever signed in during another test would own the place.
beforeEach(() => lastAuthenticatedUserId$.set(null));
// A page that is not remembered leaves the earlier one in place, so without this the last two
// cases would find the place of the case before.
afterEach(forgetPlace);

it.each([
  ['/appointments?day=2026-12-24', '/appointments?day=2026-12-24'],
  ['/patients/7/documents?pop=true&initial=true&state=undefined&path=patients%2F7', '/patients/7/documents'],
  ['/tasks?members=rana&pop=true', '/tasks?members=rana'],
  ['/setup?path=own&org=7,8', '/setup?path=own&org=7,8'],
  ['/', null],
  ['/auth/sign-in', null],
])('leads from %s back to %s', (left, place) => {
  rememberPlace(left);
  expect(keptPlace()).toBe(place);
});
