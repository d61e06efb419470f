/*
 * Tests the wizard's small helpers without rendering anything: the request for a new clinic, the
 * sharing of work under way, and the message for a failed check of the place.
 */
import { expect, it, vi } from 'vitest';
import { ONBOARDING_FORM_DEFAULTS } from '../form/onboardingForm';
import { clinicInputOf } from './clinicInputOf';
import { type InFlight, joinInFlight } from './joinInFlight';
import { placeCheckFailureMessage } from './placeCheckFailureMessage';

it('sends only the values of a new clinic that were filled in', () => {
  // A city and an address of one space each must vanish from the request just like empty ones.
  const empty = { ...ONBOARDING_FORM_DEFAULTS, clinicName: ' عيادة النور ', city: ' ', addressNote: ' ' };
  expect(clinicInputOf(empty, undefined)).toEqual({
    name: 'عيادة النور',
    preferences: {
      primaryHexColor: null,
      numberingSystem: 'follow_locale',
      currencyDisplayPreference: 'standard',
      hourCycle: 'follow_device',
      toothNumberingSystem: 'iso_3950',
    },
  });
  const point = { latitude: 33.5, longitude: 36.3, altitude: null, source: 'map' } as const;
  const full = { ...empty, city: ' دمشق ', location: { ...point, country: 'SY', city: 'دمشق' } };
  expect(clinicInputOf(full, 'Asia/Damascus')).toMatchObject({ city: 'دمشق', timezone: 'Asia/Damascus' });
  // toEqual is strict about extra keys, so this proves that the location's own country and city
  // are left out.
  expect(clinicInputOf(full, undefined).location).toEqual(point);
});

it('opens one clinic for two presses, and tries again after a failure', async () => {
  const slot: InFlight<string> = { current: null };
  const open = vi.fn().mockRejectedValueOnce(new Error('offline')).mockResolvedValue('clinic');
  // Both calls get the same promise, so a single failure rejects both, and "open" runs once.
  const both = await Promise.allSettled([joinInFlight(slot, open), joinInFlight(slot, open)]);
  expect(both.map(({ status }) => status)).toEqual(['rejected', 'rejected']);
  expect(open).toHaveBeenCalledTimes(1);
  // The failure has emptied the slot, so this call starts the work anew instead of repeating the
  // old rejection.
  expect(await joinInFlight(slot, open)).toBe('clinic');
  expect(slot.current).toBeNull();
});

// The seconds count only together with the rate limit's code: a negative or missing number gives
// the text without a time, and another code ignores them.
it.each([
  [{ code: 'TOO_MANY_REQUESTS', retryAfterSeconds: 90 }, 'بعد دقيقتين.'],
  [{ code: 'TOO_MANY_REQUESTS', retryAfterSeconds: -1 }, 'انتظري قليلًا'],
  [{ code: 'TOO_MANY_REQUESTS' }, 'انتظري قليلًا'],
  [{ code: 'INTERNAL_SERVER_ERROR', retryAfterSeconds: 90 }, 'تعذّر'],
  [undefined, 'تعذّر'],
])('says why a place could not be checked: %j', (data, text) => {
  const formatting = { pluralRules: new Intl.PluralRules('ar'), formatNumber: String };
  const message = placeCheckFailureMessage({ data }, { gender: 'female', genericFailure: 'تعذّر', formatting });
  expect(message).toContain(text);
});
