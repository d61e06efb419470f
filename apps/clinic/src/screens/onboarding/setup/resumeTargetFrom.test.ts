/*
 * Checks which clinics a user is led to and at which address: their own unfinished one comes
 * first, or else all those they joined.
 */
import { expect, it } from 'vitest';
import { resumeTargetFrom } from './resumeTargetFrom';
import { setupHref } from './setupHref';

type Membership = { organizationId: string; completed: boolean; createdByMe?: boolean | null; roles: string[] };
const done: Membership = { organizationId: 'done', completed: true, createdByMe: true, roles: ['owner'] };
/**
 * Leaves out `createdByMe`, so the owner role decides that the clinic is the user's own. An
 * explicit false, as in the third case, overrides that role.
 */
const owned: Membership = { organizationId: 'owned', completed: false, roles: ['owner'] };
const joined: Membership = { organizationId: 'joined', completed: false, createdByMe: false, roles: ['doctor'] };

it.each([
  { name: 'nobody whose clinics are set up', memberships: [done], target: null },
  { name: 'somebody to the clinic they opened', memberships: [done, joined, owned], target: ['own', 'owned'] },
  {
    name: 'an owner by invitation to all clinics they joined',
    memberships: [done, { ...owned, createdByMe: false }, joined],
    target: ['invited', 'owned', 'joined'],
  },
])('leads $name', ({ memberships, target }) => {
  const found = resumeTargetFrom({ hasSavedName: true, memberships });
  // Puts path and ids into one list for comparison; null stays null.
  expect(found && [found.path, ...found.organizationIds]).toEqual(target);
});

it('asks for the place of a clinic that was opened for its owner before it is set up', () => {
  const hrefFor = (clinic: object) => {
    const target = resumeTargetFrom({ hasSavedName: true, memberships: [{ ...owned, ...clinic }] });
    return target && setupHref(target);
  };
  // Without a place, the target carries a sketch, and its presence alone changes the address, even
  // with an empty name.
  expect(hrefFor({ createdByMe: true, isWithoutPlace: true })).toBe('/get-started');
  expect(hrefFor({ createdByMe: true })).toBe('/setup?path=own&org=owned');
});
