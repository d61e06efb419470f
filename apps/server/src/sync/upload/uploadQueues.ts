import { type LateRefusal, type RefusedChange, type UploadChange, writeJson } from '@quorvelane/domain/upload';
import { perStore } from '../../store/perStore.ts';

type RefusalRow = RefusedChange & { queue: number; operation: string; value: string | null; refused_at: string };

/** How much was refused since `keepRefusalsShort` has last begun. */
export const newRefusalsOf = perStore(() => ({ bytes: 0 }));

/** Of a queue that isn't there yet: whoever only asks leaves none behind. */
const NONE = -1;

/** Of what was refused, only money may be judged once more (`paidPromises`): its values are kept, and no others. */
const isMoney = ({ table_name }: UploadChange): boolean =>
  table_name === 'transactions' || table_name === 'transaction_other_currency_amounts';

/**
 * Makes uploads idempotent: a device that lost the answer sends the same changes again, and they are recognised by
 * their number in its queue. Refused changes are kept with the reason until `keepRefusalsShort` forgets them; one that
 * comes again after that is judged anew.
 */
export const uploadQueues = perStore((store) => {
  const { sqlite } = store;
  const newRefusals = newRefusalsOf(store);
  const addQueue = sqlite.prepare<[string, string]>(
    'insert into upload_queues (user_id, client_db_id) values (?, ?) on conflict do nothing',
  );
  const findQueue = sqlite
    .prepare<[string, string], number>('select number from upload_queues where user_id = ? and client_db_id = ?')
    .pluck();
  const addChange = sqlite.prepare<[number, number]>('insert or ignore into uploaded_changes values (?, ?)');
  const findChange = sqlite
    .prepare<[number, number], number>('select 1 from uploaded_changes where queue = ? and client_change_id = ?')
    .pluck();
  const addRefusal = sqlite.prepare<RefusalRow>(`
    insert or replace into refused_uploads values (
      @queue, @client_change_id, @table_name, @row_id, @operation, @value, @code, @message, @refused_at
    )
  `);
  const findRefusal = sqlite.prepare<[number, number], RefusedChange>(`
    select client_change_id, table_name, row_id, code, message from refused_uploads
    where queue = ? and client_change_id = ?
  `);

  const findMoney = sqlite.prepare<
    { queue: number; ids: string },
    Omit<RefusalRow, 'operation'> & Pick<UploadChange, 'operation'>
  >(`
    select * from refused_uploads
    where queue = @queue and (
      (table_name = 'transactions' and row_id in (select value from json_each(@ids))) or
      (table_name = 'transaction_other_currency_amounts'
        and value ->> 'transaction_id' in (select value from json_each(@ids)))
    )
    order by client_change_id
  `);

  const addLate = sqlite.prepare<[number, number, string]>(
    'insert into late_refusals (queue, client_change_id, refusal) values (?, ?, ?)',
  );
  const selectLate = sqlite.prepare<[number, number, number], { number: number; refusal: string }>(
    'select number, refusal from late_refusals where queue = ? and number > ? order by number limit ?',
  );

  return (userId: string, clientDbId: string) => {
    const queue = findQueue.get(userId, clientDbId) ?? NONE;
    const begin = (): number => {
      if (queue !== NONE) return queue;
      addQueue.run(userId, clientDbId);
      return findQueue.get(userId, clientDbId) as number;
    };
    return {
      has: (change: UploadChange): boolean => findChange.get(queue, change.client_change_id) !== undefined,
      refusalOf: (change: UploadChange): RefusedChange | undefined => findRefusal.get(queue, change.client_change_id),
      /** The refused changes of payments, and of the amounts that belong to them. Reads all that was refused. */
      refusedMoney: (ids: readonly string[]): UploadChange[] =>
        findMoney
          .all({ queue, ids: JSON.stringify(ids) })
          .map(({ operation, table_name, row_id, value, client_change_id }) => ({
            operation,
            table_name,
            id: row_id,
            row_id,
            ...(value && { value: JSON.parse(value) }),
            client_change_id,
          })),
      add: (change: UploadChange): void => void addChange.run(begin(), change.client_change_id),
      /** For a change that was confirmed before it was refused: its device has to ask for such refusals. */
      refuseLate: ({ operation, value, client_change_id }: UploadChange, refusal: RefusedChange): void => {
        const late: Omit<LateRefusal, 'number'> = { ...refusal, operation, value: writeJson(value) ?? null };
        addLate.run(begin(), client_change_id, JSON.stringify(late));
      },
      lateRefusals: (after: number, count: number): LateRefusal[] =>
        selectLate.all(queue, after, count).map(({ number, refusal }) => ({ ...JSON.parse(refusal), number })),
      refuse: (change: UploadChange, refusal: RefusedChange): void => {
        const row: RefusalRow = {
          ...refusal,
          queue: begin(),
          operation: change.operation,
          value: (isMoney(change) && writeJson(change.value)) || null,
          refused_at: new Date().toISOString(),
        };
        addRefusal.run(row);
        const { value, row_id, table_name, message } = row;
        newRefusals.bytes += (value?.length ?? 0) + row_id.length + table_name.length + message.length;
      },
    };
  };
});
