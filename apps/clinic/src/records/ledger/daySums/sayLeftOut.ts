import { sayCount } from '#/utils/sayCount';

const ROWS = { one: 'معاملة واحدة', two: 'معاملتين', few: 'معاملات', many: 'معاملة', other: 'معاملة' };

/** Why a sum of several currencies is not all of it. */
export const sayLeftOut = (missing: number, format?: (count: number) => string) =>
  `لا يشمل هذا المجموع ${sayCount(missing, ROWS, format)} بعملة أخرى، لأن ما يعادلها بهذه العملة غير مسجّل.`;
