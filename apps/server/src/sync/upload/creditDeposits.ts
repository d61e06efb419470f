import { roundToCents } from '@quorvelane/domain/currencies';
import type { StoredValue } from '@quorvelane/domain/upload';
import type { AnyRow } from '../../store/anyRow.ts';
import { perStore } from '../../store/perStore.ts';
import type { Store } from '../../store/store.ts';

/**
 * How much credit was made of a payment. Two offline devices that turn the same payment into credit add the same row
 * (its id is made of the payment's). By this amount the server knows what the second one took, whatever became of the
 * credit since.
 */
export const creditDeposits = perStore(({ sqlite }) => {
  sqlite.exec(`
    create table if not exists credit_deposits (id text primary key, amount real not null) strict, without rowid
  `);
  const insert = sqlite.prepare<[string, number]>('insert or replace into credit_deposits values (?, ?)');
  const select = sqlite.prepare<[string], number>('select amount from credit_deposits where id = ?').pluck();
  return {
    /** Notes the amount; gives the one that was noted before. */
    note: (id: string, amount: number): number | undefined => {
      const known = select.get(id);
      insert.run(id, amount);
      return known;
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
  const first = creditDeposits(store).note(id, amount);
  if (first === undefined) return sent;
  const more = roundToCents(amount - first);
  if (!stored) return more > 0 ? { ...sent, amount: more } : undefined;
  return more === 0 ? undefined : { amount: roundToCents(Number(stored.amount) + more) };
};
