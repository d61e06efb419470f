import { roundToCents } from '@quorvelane/domain/currencies';
import type { StoredValue } from '@quorvelane/domain/upload';
import { auditLog } from '../../audit/auditLog.ts';
import type { AnyRow } from '../../store/anyRow.ts';
import { perStore } from '../../store/perStore.ts';
import type { Store } from '../../store/store.ts';

const FORGOTTEN_AT_ONCE = 100;

const COLUMNS = `(
  organization_id text not null, id text not null, amount real not null, primary key (organization_id, id)
) strict, without rowid`;

/** The table once had no clinics. Each credit's is known from its row, or from the history if that was deleted. */
const addClinics = (store: Store) => {
  auditLog(store);
  store.sqlite.exec(`
    alter table credit_deposits rename to credit_deposits_of_all;
    create table credit_deposits ${COLUMNS};
    insert or ignore into credit_deposits
      select organization_id, id, credit_deposits_of_all.amount
      from credit_deposits_of_all join transactions using (id) where organization_id is not null;
    insert or ignore into credit_deposits
      select organization_id, credit_deposits_of_all.id, amount
      from audit_log join credit_deposits_of_all on credit_deposits_of_all.id = metadata ->> '$.snapshot.id'
      where table_name = 'transactions';
    drop table credit_deposits_of_all;
  `);
};

/**
 * How much credit a clinic made of a payment. Two offline devices that turn the same payment into credit add the same
 * row (its id is made of the payment's). By this amount the server knows what the second one took, whatever became of
 * the credit since.
 */
export const creditDeposits = perStore((store) => {
  const { sqlite } = store;
  const known = sqlite.pragma('table_info(credit_deposits)') as { name: string }[];
  if (known.length > 0 && !known.some(({ name }) => name === 'organization_id')) addClinics(store);
  sqlite.exec(`create table if not exists credit_deposits ${COLUMNS}`);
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
    /** For a clinic that was deleted itself: forgets a few; false when nothing was left. */
    forgetSome: (id: string): boolean => removeSome.run({ id }).changes > 0,
    /** Notes the amount; gives the one that was noted before. */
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
