/*
 * Checks that clinic ids are read from the address in order, without blanks or repeats, from a
 * list or from text with commas, and that an address without ids leads to the start.
 */
import { expect, it } from 'vitest';
import { organizationIdsOf, resumeFrom } from './onboardingResume';

it.each([
  [{ path: 'own', org: 'a' }, 'own.ready', ['a']],
  [{ path: 'invited', org: 'a,b,,a' }, 'invited.ready', ['a', 'b']],
  // As the router reads "?org=a&org=b".
  [{ path: 'invited', org: ['a', 'b'] }, 'invited.ready', ['a', 'b']],
  [{ path: 'invited', org: ',' }, 'start', []],
  [{}, 'start', []],
])('reads from the address %j where the set-up begins', (params, at, organizationIds) => {
  const resume = resumeFrom(params);
  expect(resume.at).toBe(at);
  expect(organizationIdsOf(resume)).toEqual(organizationIds);
});
