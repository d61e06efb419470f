import { randomUUID } from 'node:crypto';
import type { TableName } from '@quorvelane/domain/tables';
import type { RefusedChange, UploadChange, UploadRequest } from '@quorvelane/domain/upload';
import type { Services } from '../services.ts';
import { uploadTransaction } from '../sync/upload.ts';

/** `value` of a deletion is what the device knew of the row; an update may tell that in `previous`. */
export type Write = [
  operation: UploadChange['operation'],
  table: TableName | (string & {}),
  id: string,
  value?: Record<string, unknown>,
  previous?: Record<string, unknown>,
];

/**
 * A device's upload queue: each call of `send` is one transaction.
 *
 *     const refused = device.send(['insert', 'chairs', id, { organization_id, name: 'الكرسي ١' }]);
 */
export const makeDevice = (services: () => Services, userId: string, clientDbId = randomUUID()) => {
  let lastChange = 0;
  let lastTransaction = 0;
  const draft = (...writes: Write[]): UploadRequest => ({
    transactions: [
      {
        id: ++lastTransaction,
        client_db_id: clientDbId,
        changes: writes.map(([operation, table_name, id, value, previous]) => ({
          operation,
          table_name,
          id,
          row_id: id,
          ...(previous && { previous }),
          ...(value && { [operation === 'delete' ? 'previous' : 'value']: value }),
          client_change_id: ++lastChange,
        })),
      },
    ],
  });
  const deliver = ({ transactions }: UploadRequest): RefusedChange[] =>
    transactions.flatMap((transaction) => uploadTransaction(services(), userId, transaction));
  return { draft, deliver, send: (...writes: Write[]) => deliver(draft(...writes)) };
};
