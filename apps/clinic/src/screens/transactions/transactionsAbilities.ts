import type { Ability } from '@quorvelane/domain/permissions';

/** Any one of them lets somebody see a part of the clinic's money. */
export const READ_SOME_MONEY: readonly Ability[] = [
  { on: 'transactions', action: 'read_any' },
  { on: 'org_expenses', action: 'read' },
];
