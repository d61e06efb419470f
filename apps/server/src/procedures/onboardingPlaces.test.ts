/*
 * Checks how points on the map become countries and cities, and which clinic places are accepted.
 * Most tests ask the procedures as one signed-in person made at the start; the one for the limit
 * makes its own, so that it does not use up the tries of the others.
 */
import { listedCountries } from '@quorvelane/domain/places/listedCountries';
import { PRESET_CITIES } from '@quorvelane/domain/presetCities';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { placeOfPoint } from '../places/placeOfPoint.ts';
import { startTestServer, type TestServer } from '../test/startTestServer.ts';

let server: TestServer;
let api: Awaited<ReturnType<TestServer['makePerson']>>['api'];
beforeAll(async () => {
  server = await startTestServer();
  ({ api } = await server.makePerson());
});
afterAll(() => server.stop());

const at = (latitude: number, longitude: number) => ({ latitude, longitude });
const DAMASCUS = at(33.5138, 36.2765);
const PARIS = at(48.8566, 2.3522);

// Several points lie close to a border with a larger city on the other side, where the nearest
// city alone would give the wrong country. Undefined for the city means that the country is known
// but no offered city is near.
it.each([
  ['Damascus', DAMASCUS, 'SY', 'دمشق'],
  ['Al-Quds, which borders give to a country without clinics', at(31.778, 35.2354), 'PS', 'القدس'],
  ['Al Buraimi, 7 km from Al Ain', at(24.2509, 55.7931), 'OM', 'البريمي'],
  ['Ar-Ramtha, 11 km from Daraa', at(32.5592, 36.0069), 'JO', 'الرمثا'],
  ['the desert of Homs', at(34.2, 38.6), 'SY', undefined],
  ['Paris', PARIS, 'FR', undefined],
  ['the middle of an ocean', at(20, -40), undefined, undefined],
])('knows where a point lies: %s', async (_name, point, country, city) => {
  expect(await api.onboarding.reverseGeocode.query(point)).toEqual({ country, city });
});

it('finds each city that it offers, in the country that offers it', async () => {
  // Gathers all mismatches before the one expectation, so a failing run names each wrong city at
  // once.
  const wrong: string[] = [];
  for (const country of listedCountries('net')) {
    for (const city of PRESET_CITIES[country] ?? []) {
      // Calls the function and not the procedure, which would refuse after 60 points.
      const found = await placeOfPoint(city);
      if (found?.country !== country || found.city !== city.ar) wrong.push(`${city.ar}: ${JSON.stringify(found)}`);
    }
  }
  expect(wrong).toEqual([]);
});

// The errors are keyed by the field at fault, and an empty object means that the place is
// accepted. Without a location only the country is judged. The Damascus point with JO gives a
// `location` error, but with SY and another city a `city` error.
it.each([
  ['SY', 'دمشق', DAMASCUS, {}],
  ['SY', 'دمشق', null, {}],
  ['SY', 'دمشق', PARIS, { location: 'موقع العيادة على الخريطة خارج الدول المتاحة.' }],
  ['JO', 'عمّان', DAMASCUS, { location: 'موقع العيادة على الخريطة في سوريا، لا في الأردن.' }],
  ['SY', 'حلب', DAMASCUS, { city: 'موقع العيادة على الخريطة في دمشق، لا في حلب.' }],
  ['DE', 'برلين', null, { country: 'لا يدعم كورفيلان العيادات في ألمانيا بعد.' }],
  // A point in the ocean contradicts nothing.
  ['SY', 'دمشق', at(20, -40), {}],
])('checks a clinic in %s, %s, at %o', async (country, city, location, errors) => {
  expect(await api.onboarding.validatePlace.query({ country, city, location })).toEqual(errors);
});

it('offers Syria alone to an application that names the Syrian domain with its request', async () => {
  const { accessToken } = await server.makePerson();
  const json = { country: 'JO', city: 'الرمثا', location: null };
  // Sends the request by hand to set the domain header, so it has to wrap the input in `json` and
  // unwrap the answer as the API client would.
  const ask = async (domain: string) => {
    const input = encodeURIComponent(JSON.stringify({ json }));
    const response = await fetch(`${server.url}/trpc/onboarding.validatePlace?input=${input}`, {
      headers: { authorization: `Bearer ${await accessToken()}`, 'x-quorvelane-domain': domain },
    });
    return (await response.json()).result.data.json;
  };
  expect(await ask('net')).toEqual({});
  expect(await ask('sy')).toEqual({ country: 'لا يدعم كورفيلان العيادات في الأردن بعد.' });
});

it('says when to look again after too many points, and checks the clinic even then', async () => {
  const { api: busy } = await server.makePerson();
  const refusal = await (async () => {
    // A hundred calls are more than the 60 allowed at once, with another only every 10 seconds. If
    // none were refused, `refusal` would be undefined and the next expectation would fail.
    for (let tries = 0; tries < 100; tries++) await busy.onboarding.reverseGeocode.query(DAMASCUS);
  })().catch((error) => error.data);
  expect(refusal).toMatchObject({ code: 'TOO_MANY_REQUESTS', retryAfterSeconds: expect.any(Number) });
  // Tries are counted by path and user, so this procedure still has all of its own.
  await busy.onboarding.validatePlace.query({ country: 'SY', city: 'دمشق', location: DAMASCUS });
});
