/*
 * Checks the rules for progress without rendering: which steps the rights leave, where to stand
 * when a step is gone, and where to begin.
 */
import { expect, it } from 'vitest';
import { beginWith, type SetupProgress, setupStepsOf, standingAt } from './setupProgress';

const none = { chairs: false, expenseCategories: false, services: false };
const own = { path: 'own', joinedOrganizationIds: [] } as const;
const readiness = { entitlements: none, canEditOwnSchedule: true, timedOut: false };

it.each([
  ['an owner', own, { ...none, chairs: true, services: true }, ['hours', 'services', 'resources', 'devices']],
  ['somebody who may add nothing', own, none, ['hours', 'devices']],
  ['a colleague', { path: 'invited', joinedOrganizationIds: ['noor'] }, none, ['mySchedule', 'devices']],
] as const)('shows %s what they may set up', (_, context, entitlements, steps) => {
  expect(setupStepsOf({ ...context, readiness: { ...readiness, entitlements } })).toEqual(steps);
});

it('goes on after a step that disappeared when the rights arrived late', () => {
  // Services comes second in the full order, so the next step still shown is devices. In the case
  // below nothing follows resources, which leaves the hub.
  expect(standingAt('services', ['hours', 'devices'])).toBe('devices');
  expect(standingAt('resources', ['hours'])).toBe('hub');
});

/**
 * Serves two cases: with yasmin in the address it is resumed unchanged; without her, only the
 * finished noor is kept, so amal is left and starts at hours.
 */
const inYasmin: SetupProgress = { organizationId: 'yasmin', place: 'devices', doneIds: ['noor'] };

it.each([
  ['the only clinic', ['noor'], null, ['noor', 'hours']],
  ['a choice between several', ['noor', 'yasmin'], null, [null, 'chooseClinic']],
  ['where somebody was before', ['noor', 'yasmin'], inYasmin, ['yasmin', 'devices']],
  ['the clinic that is left', ['noor', 'amal'], inYasmin, ['amal', 'hours']],
] as const)('begins with %s', (_, ids, remembered, [organizationId, place]) => {
  expect(beginWith(ids, remembered)).toMatchObject({ organizationId, place });
});
