import { expect, it } from 'vitest';
import { type AuthSession, session$ } from '#/library/session/state';
import { defaultSchedulingConfig } from '../schedulingConfig';
import { considerPrayerTimes$, schedulingConfig$ } from './schedulingConfig';

const signIn = (id: string) => session$.set({ user: { id } } as AuthSession);

it('is reset for each user, except for their choice about prayer times', () => {
  signIn('rana');
  expect(schedulingConfig$.get()).toEqual(defaultSchedulingConfig());
  considerPrayerTimes$.set(true);
  schedulingConfig$.considerations.prayerTimes.set(true);
  schedulingConfig$.considerations.chairOccupancy.set(false);
  schedulingConfig$.patientDayPeriod.set('morning');
  expect(schedulingConfig$.considerations.get()).toMatchObject({ prayerTimes: true, chairOccupancy: false });

  signIn('sami');
  expect(schedulingConfig$.get()).toEqual(defaultSchedulingConfig());

  signIn('rana');
  const { considerations, ...periods } = defaultSchedulingConfig();
  expect(schedulingConfig$.get()).toEqual({ ...periods, considerations: { ...considerations, prayerTimes: true } });
});
