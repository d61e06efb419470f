/*
 * Words a count of changes in Arabic, with numerals written by the caller's `format`.
 */
import { sayCount } from '#/utils/sayCount';

const CHANGES = { one: 'تغيير واحد', two: 'تغييران', few: 'تغييرات', many: 'تغييرًا', other: 'تغيير' };

/** "تغيير واحد", "تغييران", "٥ تغييرات", "٢٠ تغييرًا". */
export const countChanges = (count: number, format: (count: number) => string) => sayCount(count, CHANGES, format);
