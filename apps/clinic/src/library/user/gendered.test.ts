/*
 * Checks that plain texts stay as they are and that only "female" picks the feminine form; null
 * and unknown values get the masculine one.
 */
import { expect, it } from 'vitest';
import { gendered, pickForReader } from './gendered';

const copy = { title: 'المظهر', hint: gendered('اختر المظهر', 'اختاري المظهر') };

it.each([
  ['female', 'اختاري المظهر'],
  ['male', 'اختر المظهر'],
  [null, 'اختر المظهر'],
  ['f' as never, 'اختر المظهر'],
] as const)('speaks to a reader whose gender is %s', (gender, hint) => {
  expect(pickForReader(copy, gender)).toEqual({ title: 'المظهر', hint });
});
