/*
 * Feeds short beginnings of files to the detection, some of which carry the marks of two types or
 * only half of one.
 */
import { expect, it } from 'vitest';
import { SHOWN_TYPES, shownTypeOf } from './shownTypeOf';

/**
 * One byte for each sign: "\xff" becomes 255, where UTF-8 would make two bytes of it.
 */
const bytes = (text: string) => Uint8Array.from(text, (sign) => sign.charCodeAt(0));

it.each([
  ['\xff\xd8\xff\xe0 %PDF-1.4', 'image/jpeg'],
  ['\x89PNG\r\n\x1a\n', 'image/png'],
  ['RIFF\0\0\0\0WEBPVP8 ', 'image/webp'],
  ['RIFF\0\0\0\0WAVEfmt ', null],
  ['@PJL JOB\r\n%PDF-1.7', 'application/pdf'],
  ['<!doctype html><script>steal()</script>', null],
  ['<svg xmlns="http://www.w3.org/2000/svg" onload="steal()"/>', null],
  ['', null],
])('tells by its content what a browser may show: %j', (head, type) => {
  expect(shownTypeOf(bytes(head))).toBe(type);
});

it('lets nothing into a tab that could run there', () => {
  expect(SHOWN_TYPES.filter((type) => /html|svg|xml|script/.test(type))).toEqual([]);
});
