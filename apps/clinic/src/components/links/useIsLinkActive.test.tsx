/*
 * Runs `isLinkActive` on a table of links and paths: string links, patterns with parameters,
 * relative links and no link at all.
 */
import { expect, it } from 'vitest';
import { isLinkActive } from './useIsLinkActive';

// "/patients-of-today" begins with "/patients" but isn't below it: the code compares with
// "/patients/".
it.each([
  ['/patients', '/patients', true],
  ['/patients', '/patients/rana/notes', true],
  ['/patients', '/patients-of-today', false],
  ['/patients?status=new', '/patients', true],
  [{ pathname: '/patients/[id]', params: { id: 'rana' } }, '/patients/rana/notes', true],
  [{ pathname: '/patients/[id]', params: { id: 'rana' } }, '/patients/omar', false],
  ['./notes', '/patients/rana/notes', true],
  ['./notes', '/patients/rana/footnotes', false],
  [undefined, '/', false],
])('tells whether %j leads to %s or above it', (href, pathname, isActive) => {
  expect(isLinkActive(href as Parameters<typeof isLinkActive>[0], pathname)).toBe(isActive);
});
