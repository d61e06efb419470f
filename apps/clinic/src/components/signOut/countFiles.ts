/*
 * Words a count of files in Arabic, with numerals as in `ar-SY`.
 */
import { sayCount } from '../../utils/sayCount';

const FILES = { one: 'ملف واحد', two: 'ملفان', few: 'ملفات', many: 'ملفًا', other: 'ملف' };

export const countFiles = (count: number) => sayCount(count, FILES, (number) => number.toLocaleString('ar-SY'));
