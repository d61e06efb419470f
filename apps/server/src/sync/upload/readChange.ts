/*
 * Checks one uploaded change against the table descriptions and converts its values to stored
 * form. The table and the id are tested first, then each sent column in turn, and the first
 * failure throws a `Refusal` that carries the change, so a caller never gets half of the values.
 * No stored rows are consulted.
 */
import {
  describe,
  isSyncedTableName,
  MAX_AMOUNT,
  MAX_TEXT_LENGTH,
  MAX_VALUE_LENGTH,
  type TableName,
} from '@quorvelane/domain/tables';
import { RefusalCode, type StoredValue, toStored, type UploadChange } from '@quorvelane/domain/upload';
import { Refusal } from './Refusal.ts';

const MAX_ID_LENGTH = 100;
const UUID = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i;

type ReadChange = { table: TableName; id: string; values: Record<string, StoredValue> };

/** The change in stored form; refused when the server does not know a name in it or can't hold a value. */
export const readChange = (change: UploadChange): ReadChange => {
  // A change without `value` passes with empty `values`.
  const { table_name: table, id, value = {} } = change;
  const refuse = (code: RefusalCode, reason: string) => new Refusal(code, reason, change);

  if (!isSyncedTableName(table)) {
    throw refuse(RefusalCode.UnknownTable, 'لا يعرف الخادم هذا النوع من السجلات.');
  }
  // A file's id becomes part of a path, here and on the devices.
  if (!id.trim() || id.length > MAX_ID_LENGTH || (table === 'files' && !UUID.test(id))) {
    throw refuse(RefusalCode.BadValue, 'معرّف السجل غير صالح.');
  }

  const { columns } = describe(table);
  const values: Record<string, StoredValue> = {};
  for (const [name, sent] of Object.entries(value)) {
    // Without the own-property check, a sent name such as `constructor` would find an inherited
    // member and pass as a column.
    const column = Object.hasOwn(columns, name) ? columns[name] : undefined;
    if (!column) throw refuse(RefusalCode.BadValue, `لا يعرف الخادم الحقل ${name}.`);
    const stored = toStored(column, sent);
    if (stored === undefined) throw refuse(RefusalCode.BadValue, `قيمة الحقل ${name} غير صالحة.`);
    // Null gets through these three checks, as `Number(null)` is 0. The bounds themselves are
    // allowed: an amount of exactly `MAX_AMOUNT`, a share of exactly 1.
    if (column.isAmount && Number(stored) < 0) throw refuse(RefusalCode.BadValue, 'لا يكون المبلغ أقل من صفر.');
    if (column.isAmount && Number(stored) > MAX_AMOUNT) throw refuse(RefusalCode.BadValue, 'المبلغ أكبر من المسموح.');
    if (column.isShare && Number(stored) > 1) throw refuse(RefusalCode.BadValue, 'لا تتجاوز الحصة المبلغ كله.');
    // Only text columns not marked as long get the smaller limit.
    const longest = column.kind === 'text' && !column.isLong ? MAX_TEXT_LENGTH : MAX_VALUE_LENGTH;
    if (typeof stored === 'string' && stored.length > longest) {
      throw refuse(
        RefusalCode.BadValue,
        `النص أطول من المسموح، وهو ${longest.toLocaleString('ar-SY')} حرف على الأكثر.`,
      );
    }
    values[name] = stored;
  }
  return { table, id, values };
};
