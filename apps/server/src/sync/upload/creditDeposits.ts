import { roundToCents } from '@quorvelane/domain/currencies';
import type { StoredValue } from '@quorvelane/domain/upload';
import type { AnyRow } from '../../store/anyRow.ts';
import { perStore } from '../../store/perStore.ts';
import type { Store } from '../../store/store.ts';

const FORGOTTEN_AT_ONCE = 100;

/**
 * How much credit a clinic made of a payment. Two offline devices that turn the same payment into credit add the same
 * row (its id is made of the payment's). By this amount the server knows what the second one took, whatever became of
 * the credit since.
 */
export const creditDeposits = perStore(({ sqlite }) => {
  const insert = sqlite.prepare<[string, string, number]>('insert or replace into credit_deposits values (?, ?, ?)');
  const select = sqlite
    .prepare<[string, string], number>('select amount from credit_deposits where organization_id = ? and id = ?')
    .pluck();
  const removeSome = sqlite.prepare(
    `delete from credit_deposits where organization_id = @id and id in (
       select id from credit_deposits where organization_id = @id limit ${FORGOTTEN_AT_ONCE}
     )`,
  );
  return {
    /** Deletes a few entries of a deleted clinic; false when nothing was left. */
    forgetSome: (id: string): boolean => removeSome.run({ id }).changes > 0,
    /** Notes the amount; returns the one that was noted before. */
    note: (organizationId: string, id: string, amount: number): number | undefined => {
      const first = select.get(organizationId, id);
      insert.run(organizationId, id, amount);
      return first;
    },
  };
});

/**
 * What a new deposit adds to the stored one. Undefined: nothing, since another device made the same credit of the same
 * payment before, whatever became of that meanwhile.
 */
export const takeDeposit = (
  store: Store,
  stored: AnyRow | undefined,
  id: string,
  sent: Record<string, StoredValue>,
): Record<string, StoredValue> | undefined => {
  const amount = Number(sent.amount);
  const first = creditDeposits(store).note(String(sent.organization_id), id, amount);
  if (first === undefined) return sent;
  const more = roundToCents(amount - first);
  if (!stored) return more > 0 ? { ...sent, amount: more } : undefined;
  return more === 0 ? undefined : { amount: roundToCents(Number(stored.amount) + more) };
};
