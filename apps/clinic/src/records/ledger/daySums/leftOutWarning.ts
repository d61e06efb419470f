import { sayCount } from '#/utils/sayCount';

const ROWS = { one: 'معاملة واحدة', two: 'معاملتين', few: 'معاملات', many: 'معاملة', other: 'معاملة' };

/** The warning that rows in other currencies are missing from a total. */
export const leftOutWarning = (missing: number, format?: (count: number) => string) =>
  `لا يشمل هذا المجموع ${sayCount(missing, ROWS, format)} بعملة أخرى، لأن ما يعادلها بهذه العملة غير مسجّل.`;
