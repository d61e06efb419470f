/*
 * Feeds addresses to both link functions: those to be refused must give null from each, the others
 * the expected kind and host. The cases are built from the configured service domains instead of
 * fixed names.
 */
import { expect, it } from 'vitest';
import { serviceDomain } from '#/library/environment/environment';
import { classifyLinkUrl, safeLinkUrl } from './links';

const OURS = serviceDomain('sy');

it.each([
  'javascript:alert(1)',
  'java\u0000script:alert(1)',
  ' \u200bJAVASCRIPT:alert(1)',
  'data:text/html,<script>alert(1)</script>',
  'file:///etc/passwd',
  'quorvelane://patients',
  '//evil.test',
  '\u200b//evil.test',
  'evil.test/page',
  `https://${OURS}@evil.test`,
  `https://rana:secret@${OURS}`,
  '',
  ' \n\ufeff',
])('refuses to open %o', (text) => {
  expect(safeLinkUrl(text)).toBeNull();
  expect(classifyLinkUrl(text)).toBeNull();
});

// Own domains over http still count as external, and a dot at the end of a host is dropped.
// Browsers read a backslash as a slash, so that row's host ends before the @.
it.each([
  [`https://${OURS}/help`, 'trusted', OURS],
  [`https://${serviceDomain('net')}.`, 'trusted', serviceDomain('net')],
  [`https://app.${OURS}`, 'trusted', `app.${OURS}`],
  [`http://${OURS}`, 'external', OURS],
  [`https://evil${OURS}`, 'external', `evil${OURS}`],
  [`https://${OURS}.evil.test`, 'external', `${OURS}.evil.test`],
  [`https://evil.test\\@${OURS}`, 'external', 'evil.test'],
  ['mailto:help@evil.test', 'trusted', ''],
  ['tel:+963944123456', 'trusted', ''],
])('classifies %s as %s', (url, kind, host) => {
  expect(classifyLinkUrl(url)).toEqual({ url, kind, host });
});

// Hidden characters go first, then the spaces at the ends.
it('gives the checked address without its invisible characters', () => {
  expect(classifyLinkUrl(' https://ex\u200bample.test/ \u0007')?.url).toBe('https://example.test/');
});
