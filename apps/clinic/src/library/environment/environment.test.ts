/*
 * Checks which back end the environment module picks from device facts and build settings. That
 * module works out its constants while it loads, so `start` first fills the shared `device` object
 * and the settings and then imports a new copy of it. The mocked device modules hand out that same
 * object, and a test reads the outcome from what `start` returns.
 */
import { afterEach, expect, it, vi } from 'vitest';

type Device = { timeZone?: string; isEmulator?: boolean; pageOrigin?: string };
/**
 * Hoisted because Vitest moves the `vi.mock` calls above the imports, and their factories need
 * this object by then.
 */
const device = vi.hoisted((): Device => ({}));
const restart = vi.hoisted(() => vi.fn());
vi.mock('#/device/calendar', () => ({ readCalendar: () => ({ timeZone: device.timeZone }) }));
vi.mock('#/device/identity', () => ({ identity: device }));
vi.mock('#/device/appState', () => ({ appState: { restart } }));

const start = async (on: Device = {}, settings: Record<string, string> = {}) => {
  // The defaults come first, so that no fact from an earlier test survives in the shared object.
  Object.assign(device, { timeZone: undefined, isEmulator: false, pageOrigin: undefined }, on);
  for (const [name, value] of Object.entries(settings)) vi.stubEnv(`EXPO_PUBLIC_${name}`, value);
  // Without this the import would return the module already loaded, with the constants of the
  // previous device.
  vi.resetModules();
  return import('./environment');
};
afterEach(() => vi.unstubAllEnvs());

it.each([
  ['Asia/Damascus', 'https://api.quorvelane.sy.example'],
  ['Asia/Baghdad', 'https://api.quorvelane.net.example'],
  [undefined, 'https://api.quorvelane.net.example'],
])('reaches the back end for the time zone %s', async (timeZone, apiUrl) => {
  const { env$ } = await start({ timeZone });
  expect(env$.peek()).toMatchObject({ name: 'production', apiUrl });
});

it('talks to the server that the page came from when the build says so', async () => {
  const { env$ } = await start({ pageOrigin: 'http://localhost:4111' }, { START_ENV: 'build-time' });
  const origin = 'http://localhost:4111';
  expect(env$.peek()).toMatchObject({
    supabaseUrl: origin,
    powersyncUrl: origin,
    apiUrl: origin,
    origin,
    website: `${origin}/website`,
  });
});

it('finds all services of a clinic’s own server by one address', async () => {
  // The address is set with a final slash and expected without it.
  const { env$ } = await start({ timeZone: 'Asia/Damascus' }, { SERVER: 'https://clinic.example/' });
  const { supabaseUrl, powersyncUrl, apiUrl, postHogHost, appBaseUrl, origin, website } = env$.peek();
  const services = [supabaseUrl, powersyncUrl, apiUrl, postHogHost, appBaseUrl, origin];
  expect(new Set(services)).toEqual(new Set(['https://clinic.example']));
  expect(website).toBe('https://clinic.example/website');
});

it.each([
  [true, 'http://10.0.2.2:4111'],
  [false, 'http://localhost:4111'],
])('finds the development machine (from an emulator: %s)', async (isEmulator, apiUrl) => {
  const { initialEnv } = await start({ isEmulator }, { API_URL: 'http://localhost:4111' });
  expect(initialEnv.apiUrl).toBe(apiUrl);
});

it('starts anew in another environment, and only then', async () => {
  const { setEnvKey } = await start();
  // The application starts in production here, so this call changes nothing and must return before
  // the restart.
  await setEnvKey('production');
  expect(restart).not.toHaveBeenCalled();
  await setEnvKey('staging');
  expect(restart).toHaveBeenCalledOnce();
});
