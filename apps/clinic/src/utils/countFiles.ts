import { sayCount } from './sayCount';

const FILES = { one: 'ملف واحد', two: 'ملفان', few: 'ملفات', many: 'ملفًا', other: 'ملف' };

type Format = (count: number) => string;

export const countFiles = (count: number, format: Format) => sayCount(count, FILES, format);

/** After what is done to them, as in "رفع ملفين": there two of them end differently. */
export const countTreatedFiles = (count: number, format: Format) => sayCount(count, { ...FILES, two: 'ملفين' }, format);
