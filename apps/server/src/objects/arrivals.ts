import type { TableName } from '@quorvelane/domain/tables';
import type { AnyRow } from '../store/anyRow.ts';
import type { Store } from '../store/store.ts';
import { fileKey } from './fileKey.ts';
import { storedObjectsOf } from './storedObjects.ts';

const keyOf = (table: TableName, row: AnyRow, organizationId: string | null): string | undefined => {
  if (table === 'files') return fileKey(row as AnyRow & Parameters<typeof fileKey>[0]);
  const fileId = table === 'patient_documents' && row.file_id;
  if (!fileId || !organizationId) return undefined;
  return fileKey({ id: String(fileId), organization_id: organizationId, owner_user_id: null });
};

/**
 * The row with what the server knows of its file. The bytes may arrive before the row, and devices that were offline
 * send their upload's progress late.
 */
export const withArrival = (store: Store, table: TableName, row: AnyRow, organizationId: string | null): AnyRow => {
  const key = keyOf(table, row, organizationId);
  const object = key && storedObjectsOf(store).find(key);
  if (!object) return row;
  const arrived = { ...row, upload_status: 'succeeded', upload_error: null };
  // Devices compare the size with that of their copy.
  return table === 'files' ? { ...arrived, size_bytes: object.size_bytes } : arrived;
};
