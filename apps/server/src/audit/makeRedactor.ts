import type {
  AuditDiff,
  AuditLogRow,
  AuditMetadataV2,
  AuditValues,
  RelatedNames,
} from '@quorvelane/domain/auditEntries';
import { describe, isSyncedTableName, type ReadRight, type TableName } from '@quorvelane/domain/tables';
import { makeReader } from '../rights/makeReader.ts';
import { mayReadAll } from '../rights/readRights.ts';
import type { MemberRights } from '../rights/rightsOf.ts';
import type { Services } from '../services.ts';
import type { AuditRecord } from './auditLog.ts';
import { type EntryAudience, hiddenInEntry } from './entryAudience.ts';
import { namedTables } from './relatedNames.ts';

const without = <T>(values: Record<string, T> | undefined, hidden: ReadonlySet<string>) =>
  hidden.size > 0 && values
    ? Object.fromEntries(Object.entries(values).filter(([column]) => !hidden.has(column)))
    : values;

const toValues = (value: unknown): Record<string, unknown> | undefined =>
  typeof value === 'object' && value !== null && !Array.isArray(value) ? (value as AuditValues) : undefined;

/** Tolerates broken metadata: one such entry would otherwise fail the whole page. */
const readMetadata = (text: string): AuditMetadataV2 | null => {
  try {
    const metadata = toValues(JSON.parse(text));
    if (!metadata) return null;
    const [snapshot, diff, related] = [metadata.snapshot, metadata.diff, metadata.related].map(toValues);
    return { ...metadata, snapshot, diff, related } as AuditMetadataV2;
  } catch {
    return null;
  }
};

/** The right to know a table's rows. Members who don't get a treatment's price know the treatment all the same. */
const rightTo = (table: TableName): ReadRight => {
  const { read } = describe(table);
  return read === 'prices' ? 'treatments' : read;
};

/** The tables of all rows that an entry names by their ids. */
const tablesById = (table: TableName, snapshot: AuditValues = {}, diff: AuditDiff = {}) => {
  const tables = new Map<unknown, TableName>();
  for (const [column, target] of namedTables(table)) {
    for (const id of [snapshot[column], diff[column]?.before, diff[column]?.after]) tables.set(id, target);
  }
  return tables;
};

/**
 * Makes entries ready for a member who may read them: without the prices that their devices don't get, and without the
 * names of patients, treatments and all others whose rows they don't get.
 */
export const makeRedactor = (services: Pick<Services, 'store' | 'rows'>, reader: MemberRights) => {
  const readRow = makeReader(services, reader.userId);
  const readsTable = new Map<TableName, boolean>();
  const getsRow = (table: TableName, id: string): boolean => {
    const readsAll = readsTable.get(table) ?? mayReadAll(rightTo(table), reader);
    readsTable.set(table, readsAll);
    return readsAll || readRow(table, id)('id');
  };

  const knownNames = (table: TableName, { snapshot, diff, related = {} }: AuditMetadataV2): RelatedNames => {
    // A reader of a treatment's note may also know the treatment, which may be deleted by now.
    const mayKnow = (named: TableName, id: string) => rightTo(named) === rightTo(table) || getsRow(named, id);
    const { patient, treatment, treatmentType, names, ...others } = related;
    const knowsTreatment = !treatment?.id || mayKnow('treatments', treatment.id);
    const tables = tablesById(table, snapshot, diff);
    const isKnown = ([id]: [string, string]) => {
      const named = tables.get(id);
      return named !== undefined && mayKnow(named, id);
    };
    return {
      ...others,
      ...(patient?.id && mayKnow('patient_profiles', patient.id) && { patient }),
      ...(treatment && knowsTreatment && { treatment }),
      ...(treatmentType && knowsTreatment && { treatmentType }),
      ...(names && { names: Object.fromEntries(Object.entries(names).filter(isKnown)) }),
    };
  };

  /** A cache: hundreds of entries share a few audiences, and each takes dozens of permissions to look up. */
  const hiddenColumns = new Map<string, ReadonlySet<string>>();
  const hiddenIn = (record: AuditRecord & EntryAudience, table: TableName) => {
    const key = `${record.audience_id} ${table}`;
    const hidden = hiddenColumns.get(key) ?? new Set(hiddenInEntry(record, table, reader));
    hiddenColumns.set(key, hidden);
    return hidden;
  };

  return (record: AuditRecord & EntryAudience): AuditLogRow => {
    const { organization_id, audience_id, first_id, before, after, id, ...entry } = record;
    const metadata = readMetadata(entry.metadata);
    const { table_name: table } = entry;
    // Padded, so that ids are in order also as texts.
    const row = { ...entry, id: String(id).padStart(12, '0') };
    if (!metadata || !isSyncedTableName(table)) return { ...row, metadata };
    const hidden = hiddenIn(record, table);
    const { snapshot, diff, related: _, ...others } = metadata;
    return {
      ...row,
      metadata: {
        ...others,
        ...(snapshot && { snapshot: without(snapshot, hidden) }),
        ...(diff && { diff: without(diff, hidden) }),
        related: knownNames(table, metadata),
      },
    };
  };
};
