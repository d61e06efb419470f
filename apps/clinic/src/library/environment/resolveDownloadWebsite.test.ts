/*
 * Checks how the download address is found from the page's origin and the configured website, and
 * how addresses are completed and shortened for display. Each row of a table is one call with its
 * expected result.
 */
import { expect, it } from 'vitest';
import { downloadAppUrl, formatDownloadUrlForDisplay, resolveDownloadWebsite } from './resolveDownloadWebsite';

const LOCAL = 'http://localhost:4111/website';

it.each([
  ['https://app.clinic.example', LOCAL, 'https://clinic.example/'],
  ['https://app-staging.clinic.example', LOCAL, 'https://staging.clinic.example/'],
  ['https://myapp.clinic.example', LOCAL, 'https://myapp.clinic.example/'],
  ['https://app.clinic.example', 'https://app.clinic.example/website', 'https://app.clinic.example/website'],
  // The port of a local page doesn't tell which website belongs to it.
  ['http://localhost:8081', LOCAL, LOCAL],
  [undefined, 'clinic.example', 'https://clinic.example/'],
  [undefined, '', null],
])('finds the website of the application at %s', (origin, envWebsite, website) => {
  expect(resolveDownloadWebsite({ origin, envWebsite })).toBe(website);
});

// A row without a third value expects an empty display text, because a null address is passed on
// as ''. Final slashes stay in the address and vanish only from the display.
it.each([
  [' clinic.example ', 'https://clinic.example/', 'clinic.example'],
  ['http://localhost:4111//', 'http://localhost:4111//', 'localhost:4111'],
  ['not an address', null],
  ['https://', null],
  ['  ', null],
  [null, null],
])('reads the address "%s"', (address, url, display = '') => {
  expect(downloadAppUrl(address)).toBe(url);
  expect(formatDownloadUrlForDisplay(url ?? '')).toBe(display);
});
