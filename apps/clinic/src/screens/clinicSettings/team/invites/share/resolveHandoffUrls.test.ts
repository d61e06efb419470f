/*
 * Checks which download page and web address an invited person is given, from the page's origin or
 * from configured addresses.
 */
import { expect, it } from 'vitest';
import { resolveHandoffUrls } from './resolveHandoffUrls';

// The website keeps its path, but "#prices" gives way to "#download". Slashes at the end of the
// application's address are removed, and an origin of app.clinic.example leads to the website
// clinic.example.
it.each([
  [
    { origin: undefined, envWebsite: 'http://localhost:4111/website', envAppBaseUrl: 'http://localhost:4111' },
    ['http://localhost:4111/website#download', 'http://localhost:4111', 'localhost:4111'],
  ],
  [
    { origin: undefined, envWebsite: 'https://clinic.example/#prices', envAppBaseUrl: 'https://app.clinic.example//' },
    ['https://clinic.example/#download', 'https://app.clinic.example', 'app.clinic.example'],
  ],
  [
    { origin: 'https://app.clinic.example', envWebsite: '', envAppBaseUrl: '' },
    ['https://clinic.example/#download', 'https://app.clinic.example', 'app.clinic.example'],
  ],
  [{ origin: undefined, envWebsite: '', envAppBaseUrl: '' }, [undefined, undefined, undefined]],
])('finds the addresses of the application for %o', (places, expected) => {
  const { downloadUrl, appUrl, appDisplay } = resolveHandoffUrls(places);
  expect([downloadUrl, appUrl, appDisplay]).toEqual(expected);
});
