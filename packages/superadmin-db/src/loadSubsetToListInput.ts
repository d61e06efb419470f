/*
 * Translates TanStack DB's expressions for filters and order into plain lists of fields. Parts
 * that weren't asked for are left out entirely, which lets the caller notice a missing order and
 * add its own.
 */
import { extractSimpleComparisons, type LoadSubsetOptions, parseOrderByExpression } from '@tanstack/db';
import type { SuperadminListInput } from './messages.ts';

/**
 * A nested field becomes one name: `['owner', 'city']` gives `owner.city`.
 */
const toName = (path: readonly (string | number)[]) => path.join('.');

/** Turns the store's request for rows into the input of a list procedure. */
export const loadSubsetToListInput = (
  request?: Pick<LoadSubsetOptions, 'limit' | 'offset' | 'where' | 'orderBy'>,
): SuperadminListInput => {
  if (!request) return {};
  const { limit, offset, where, orderBy } = request;
  const filters = extractSimpleComparisons(where);
  const order = parseOrderByExpression(orderBy);
  // Limit and offset are compared with undefined, so that 0 is still sent.
  return {
    ...(limit !== undefined && { limit }),
    ...(offset !== undefined && { offset }),
    ...(filters.length > 0 && {
      where: filters.map(({ field, operator, value }) => ({ field: toName(field), op: operator, value })),
    }),
    ...(order.length > 0 && {
      orderBy: order.map(({ field, direction }) => ({ field: toName(field), direction })),
    }),
  };
};
