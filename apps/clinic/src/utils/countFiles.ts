import { sayCount } from './sayCount';

const FILES = { one: 'ملف واحد', two: 'ملفان', few: 'ملفات', many: 'ملفًا', other: 'ملف' };

type Format = (count: number) => string;

export const countFiles = (count: number, format: Format) => sayCount(count, FILES, format);

/** For files to which something is done, as in "رفع ملفين": there the dual has another ending. */
export const countTreatedFiles = (count: number, format: Format) => sayCount(count, { ...FILES, two: 'ملفين' }, format);
