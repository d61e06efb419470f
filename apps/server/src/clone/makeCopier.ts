import { describe, type StoredRow, type TableName } from '@quorvelane/domain/tables';
import type { StoredValue } from '@quorvelane/domain/upload';
import { hiddenFrom } from '../rights/readRights.ts';
import type { Services } from '../services.ts';
import type { AnyRow } from '../store/anyRow.ts';
import type { SyncBucket } from '../store/bucketsOf.ts';
import { clinicOf, type ReadRow } from '../store/clinicOf.ts';
import { quote } from '../store/clinicTables.ts';
import { perTable } from '../store/perTable.ts';
import { syncLogOf } from '../store/syncLog.ts';
import { type ColumnRule, columnRules } from './columnRules.ts';
import type { Picture } from './drawPictures.ts';
import type { Disguise } from './makeDisguise.ts';

/** The rules for the columns that are copied. All others stay empty. */
const rulesOf = perTable((table) => {
  const rules = columnRules[table];
  return rules === 'left out'
    ? undefined
    : (Object.entries(rules) as [string, ColumnRule][]).filter(([, rule]) => rule !== 'left out');
});

const KNOWN_ROWS = 100_000;

/** A member's id in the name of an audience, such as "treatments@…". */
const MEMBER_ID = /(?<=@)[0-9a-f-]{36}/g;

/**
 * Returns a function that copies a row of a clinic in disguise. The rows to which it refers are copied first, so that
 * no reference in the copy leads nowhere, whatever the clinic's members change meanwhile. Documents are only copied
 * once there are `pictures` for them.
 */
export const makeCopier = (
  { rows, store }: Pick<Services, 'rows' | 'store'>,
  organizationId: string,
  disguise: Disguise,
  pictures?: readonly Picture[],
) => {
  const { sqlite } = store;
  const log = syncLogOf(store);
  const finders = perTable((table) => sqlite.prepare<[string], 1>(`select 1 from ${quote(table)} where id = ?`));

  const counters = perTable((table) =>
    sqlite
      .prepare<[string, string], number>(`select count(*) from ${quote(table)} where organization_id = ? and id <= ?`)
      .pluck(),
  );
  const countServices = sqlite
    .prepare<[string, string], number>(
      `select count(*) from treatment_type_organization_customizations
       where organization_id = ? and treatment_type_id <= ?`,
    )
    .pluck();
  const withNumber = (name: string, number: number | undefined) => `${name} ${(number ?? 0).toLocaleString('ar-SY')}`;

  const copyNamed = (column: { to?: string } | undefined, id: string): string | null => {
    const table = column?.to as TableName | undefined;
    // An id without a table: of a person, or of a transfer between two wallets.
    if (!table) return disguise.id(id);
    if (table === 'organizations') return disguise.id(organizationId);
    return copyNamedRow(table, id);
  };

  const disguised = (table: TableName, row: AnyRow, name: string, rule: ColumnRule): StoredValue => {
    const value = row[name] as StoredValue;
    if (value === null) return null;
    const text = String(value);
    switch (rule) {
      case 'same':
        return value;
      case 'id':
        return copyNamed(describe(table).columns[name], text);
      case 'first name':
        return disguise.firstName(row.id, row.gender);
      case 'last name':
        return disguise.lastName(row.id);
      case 'birthday':
        return disguise.birthday(text, row.id);
      case 'file number':
        return disguise.fileNumber(text);
      case 'phone':
        return disguise.phone(text);
      case 'phones':
        return JSON.stringify((JSON.parse(text) as string[]).map(disguise.phone));
      case 'amount':
        return disguise.amount(Number(value));
      case 'discount':
        return row.type === 'ratio' ? value : disguise.amount(Number(value));
      case 'service':
        return withNumber('خدمة', countServices.get(organizationId, String(row.treatment_type_id ?? row.id)));
      case 'picture':
      case 'left out':
        return null;
      default: {
        if ('text' in rule) return rule.text;
        const isListed = 'organization_id' in describe(table).columns;
        const number = isListed ? counters(table).get(organizationId, row.id) : Number(row.sort_order) + 1;
        return withNumber(rule.numbered, number);
      }
    }
  };

  /** The bucket for the copy of a row. It has the same audience, with the copies of its members. */
  const copyBucket = (table: TableName, { audience, ...bucket }: SyncBucket): SyncBucket => {
    const copied = audience.replace(MEMBER_ID, disguise.id);
    return { ...bucket, scope: disguise.id(organizationId), audience: copied, without: hiddenFrom(copied, table) };
  };

  /** A cache of ids: many rows refer to the same ones. */
  const copiedIds = new Map<string, string | null>();
  const copyNamedRow = (table: TableName, id: string): string | null => {
    const copied = copiedIds.get(id);
    if (copied !== undefined) return copied;
    if (copiedIds.size >= KNOWN_ROWS) copiedIds.clear();
    const fresh = copy(table, id);
    copiedIds.set(id, fresh);
    return fresh;
  };

  /** Copies a row, if it isn't there yet. Returns the copy's id, or null for a row that is not copied. */
  const copy = (table: TableName, id: string): string | null => {
    const rules = rulesOf(table);
    if (!rules || (table === 'patient_documents' && !pictures)) return null;
    const copiedId = disguise.id(id);
    if (finders(table).get(copiedId)) return copiedId;
    const row = rows.read(table, id) as unknown as AnyRow | undefined;
    if (!row) return null;
    const { clinicBy = [], shared } = describe(table);
    // Rows that all clinics share are not copied.
    if (shared && !clinicOf(rows.read as ReadRow, table, row)) return id;
    const copied: AnyRow = { id: copiedId };
    for (const [name, rule] of rules) copied[name] = disguised(table, row, name, rule);
    if (table === 'patient_documents' && pictures) Object.assign(copied, disguise.pick(pictures, id).columns);
    // The row to which it belongs, such as its patient, was deleted just now.
    if (!clinicBy.some((column) => copied[column])) return null;
    const buckets = log.bucketsOf(table, id);
    if (buckets.length > 0 && buckets.every(({ scope }) => scope === organizationId)) {
      rows.writeInto(
        table,
        copied as StoredRow<TableName>,
        buckets.map((bucket) => copyBucket(table, bucket)),
      );
    } else {
      rows.write(table, copied as StoredRow<TableName>);
    }
    return copiedId;
  };
  return copy;
};
