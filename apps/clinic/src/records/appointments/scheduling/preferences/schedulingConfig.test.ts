/*
 * Checks that the scheduling options start afresh when the signed-in user changes, while two
 * stored choices come back for the user who made them.
 */
import { expect, it } from 'vitest';
import { type AuthSession, session$ } from '#/library/session/state';
import { defaultSchedulingConfig } from '../schedulingConfig';
import { considerExternalEvents$, considerPrayerTimes$, schedulingConfig$ } from './schedulingConfig';

const signIn = (id: string) => session$.set({ user: { id } } as AuthSession);

it('is reset for each user, except for their choices about prayer times and other calendars', () => {
  signIn('rana');
  expect(schedulingConfig$.get()).toEqual(defaultSchedulingConfig());
  expect(schedulingConfig$.considerations.externalEvents.get()).toBe(true);
  considerPrayerTimes$.set(true);
  considerExternalEvents$.set(false);
  schedulingConfig$.considerations.prayerTimes.set(true);
  // The chairs and the day period are set in the options alone, not in a stored setting, so they
  // must be gone after the next sign-in.
  schedulingConfig$.considerations.chairOccupancy.set(false);
  schedulingConfig$.patientDayPeriod.set('morning');
  expect(schedulingConfig$.considerations.get()).toMatchObject({ prayerTimes: true, chairOccupancy: false });

  signIn('sami');
  expect(schedulingConfig$.get()).toEqual(defaultSchedulingConfig());

  signIn('rana');
  // Back to the defaults, apart from the two stored choices: prayer times on, external events off.
  const { considerations, ...periods } = defaultSchedulingConfig();
  expect(schedulingConfig$.get()).toEqual({
    ...periods,
    considerations: { ...considerations, prayerTimes: true, externalEvents: false },
  });
});
