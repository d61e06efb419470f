/*
 * Checks how a clinic's address data is resolved to a country, time zone and position, or to the
 * reason why it can't be. Each case names just the fields it is about and is laid over `nothing`,
 * which leaves the others null.
 */
import { expect, it } from 'vitest';
import { clinicPrayerLocation } from './clinicPrayerLocation';

const nothing = { country: null, city: null, timezone: null, latitude: null, longitude: null };
const damascus = { latitude: 33.5138, longitude: 36.2765 };

// Zero is a valid coordinate and must not count as absent. A latitude without a longitude is not
// enough, so the city decides.
it.each([
  [
    { country: ' sy ', city: 'دمشق' },
    { country: 'SY', timeZone: 'Asia/Damascus', ...damascus, source: 'city' },
  ],
  [
    { country: 'SY', city: 'دمشق', timezone: ' Asia/Beirut ', latitude: 0, longitude: 0 },
    { country: 'SY', timeZone: 'Asia/Beirut', latitude: 0, longitude: 0, source: 'coordinates' },
  ],
  [
    { country: 'SY', city: 'دمشق', latitude: 33 },
    { ...damascus, source: 'city' },
  ],
  [
    { country: 'DE', timezone: 'Europe/Berlin', latitude: 52, longitude: 13 },
    { country: 'DE', timeZone: 'Europe/Berlin', source: 'coordinates' },
  ],
])('locates %o', (place, location) => {
  expect(clinicPrayerLocation({ ...nothing, ...place })).toMatchObject({ known: true, ...location });
});

// The country is judged first: "SYR" fails despite its coordinates. A blank time zone counts as
// none.
it.each([
  [{ timezone: 'Asia/Damascus', ...damascus }, 'no_country'],
  [{ country: 'SYR', ...damascus }, 'no_country'],
  [{ country: 'DE', timezone: ' ', ...damascus }, 'no_time_zone'],
  [{ country: 'SY' }, 'no_city'],
  [{ country: 'SY', city: 'باريس' }, 'no_city'],
])("can't locate %o: %s", (place, reason) => {
  expect(clinicPrayerLocation({ ...nothing, ...place })).toEqual({ known: false, reason });
});
