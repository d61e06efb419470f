/*
 * Runs `describeBrowser` over user agents and compares kind, system, client and major version as
 * one string.
 */
import { expect, it } from 'vitest';
import { describeBrowser } from './describeBrowser';

const KHTML = 'AppleWebKit/537.36 (KHTML, like Gecko)';

// Names overlap here: Edge also carries "Chrome" and "Safari", and an Android tablet differs from
// a phone only by the lack of "Mobile".
it.each([
  [
    `Mozilla/5.0 (Windows NT 10.0; Win64; x64) ${KHTML} Chrome/140.0 Safari/537.36 Edg/140.0`,
    'computer Windows Edge 140',
  ],
  [`Mozilla/5.0 (Linux; Android 14; SM-A525F) ${KHTML} Chrome/140.0 Mobile Safari/537.36`, 'phone Android Chrome 140'],
  [`Mozilla/5.0 (Linux; Android 14; SM-X200) ${KHTML} Chrome/140.0 Safari/537.36`, 'tablet Android Chrome 140'],
  [
    'Mozilla/5.0 (iPhone; CPU iPhone OS 18_0 like Mac OS X) Version/18.0 Mobile/15E148 Safari/604.1',
    'phone iOS Safari 18',
  ],
  [
    'Mozilla/5.0 (iPhone; CPU iPhone OS 18_0 like Mac OS X) Version/18.0 EdgiOS/140.0 Mobile/15E148 Safari/604.1',
    'phone iOS Edge 140',
  ],
  [
    'Mozilla/5.0 (Macintosh; Intel Mac OS X 10.15; rv:140.0) Gecko/20100101 Firefox/140.0',
    'computer macOS Firefox 140',
  ],
  [`Mozilla/5.0 (iPhone; CPU iPhone OS 18_0 like Mac OS X) Safari/604.1`, 'phone iOS Safari undefined'],
  ['', 'unknown Unknown Unknown undefined'],
])('takes "%s" for: %s', (userAgent, expected) => {
  const { kind, os, client, clientVersion } = describeBrowser(userAgent);
  // A missing version becomes the word "undefined". So it is for Safari without "Version/", where
  // a slash and no digit follows the matched name.
  expect(`${kind} ${os} ${client} ${clientVersion}`).toBe(expected);
});
