/*
 * Checks that `domainOf` brings the many ways of writing or pasting an address to one spelling of
 * its domain.
 */
import { expect, it } from 'vitest';
import { domainOf } from './domainOf.ts';

it.each([
  [' Spam.Example\n', 'spam.example'],
  ['ali@SPAM.example', 'spam.example'],
  ['\u2066ali@spam.example\u2069', 'spam.example'],
  ['mailto:a/b@spam.example', 'spam.example'],
  ['https://spam.example/', 'spam.example'],
  ['http://www.spam.example:8080/@other.example?to=ali@other.example#top', 'spam.example'],
  ['mail.spam.example.', 'mail.spam.example'],
  ['@spam.example', 'spam.example'],
  ['*.spam.example', 'spam.example'],
  ['Ali <ali@spam.example>', 'spam.example'],
  ['«spam.example»،', 'spam.example'],
  ['عيادة.example', 'xn--mgber2b7e.example'],
  ['spam。example', 'spam.example'],
  ['ali@xn--a.Spam.example', 'xn--a.spam.example'],
  ['not a domain', ''],
  ['', ''],
])('makes of %j the domain %j', (typed, domain) => {
  expect(domainOf(typed)).toBe(domain);
});
