/*
 * Checks that two invitations from noor count once, that yasmin is left out, and that an unloaded
 * list gives zero.
 */
import { expect, it } from 'vitest';
import { countClinicsInviting } from './countClinicsInviting';

it('counts each clinic once, and none that the user works in', () => {
  const invites = ['noor', 'noor', 'yasmin'].map((organization_id) => ({ organization_id }));
  expect(countClinicsInviting(invites, [{ id: 'yasmin' }])).toBe(1);
  expect(countClinicsInviting(undefined, [])).toBe(0);
});
