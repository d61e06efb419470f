import { sayCount } from '#/utils/sayCount';

const WORDS = { one: 'معالجة واحدة', two: 'معالجتان', few: 'معالجات', many: 'معالجة', other: 'معالجة' };

/** A number of treatments in words, in the right Arabic plural form. */
export const formatTreatmentCount = (count: number, format?: (count: number) => string) =>
  sayCount(count, WORDS, format);
