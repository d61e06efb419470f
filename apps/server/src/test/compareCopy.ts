import { describe, syncedTableNames, type TableName } from '@quorvelane/domain/tables';
import type { Services } from '../services.ts';
import type { AnyRow } from '../store/anyRow.ts';
import { clinicOf, type ReadRow } from '../store/clinicOf.ts';

/** Texts that people have chosen from what the application offers, or that it writes itself. */
const HARMLESS: readonly string[] = [
  'order_key',
  'status',
  'from_status',
  'to_status',
  'kind',
  'type',
  'created_by_system_for_purpose',
  'timezone',
  'numbering_system',
  'currency_display_preference',
  'hex_color',
  'primary_hex_color',
  'mime_type',
  'thumbnail_mime_type',
  'collection',
  'storage_provider',
  'storage_bucket',
];
const HARMLESS_TABLES: readonly TableName[] = ['permission_overrides', 'resolved_permissions'];

type Rows = { table: TableName; row: AnyRow }[];

/** All rows of a clinic, with the profiles of its members. */
const rowsOf = ({ rows }: Services, organizationId: string): Rows => {
  const members = rows.find('user_organization_associations', { organization_id: organizationId });
  const people = new Set(members.map(({ user_id }) => user_id));
  return syncedTableNames.flatMap((table) =>
    (rows.find(table, {}) as unknown as AnyRow[])
      .filter(
        (row) =>
          clinicOf(rows.read as ReadRow, table, row) === organizationId ||
          (table === 'user_profiles' && people.has(row.user_id as string)),
      )
      .map((row) => ({ table, row })),
  );
};

/** What somebody typed into a clinic's rows: names, numbers, notes, file names, answers. */
const typedTexts = (all: Rows): Set<string> =>
  new Set(
    all.flatMap(({ table, row }) =>
      Object.entries(describe(table).columns).flatMap(([name, { kind, values, to }]) => {
        const isTyped = ['text', 'document', 'record', 'list'].includes(kind) && !values && !to;
        const value = row[name];
        if (!isTyped || HARMLESS.includes(name) || HARMLESS_TABLES.includes(table) || typeof value !== 'string')
          return [];
        return kind === 'list' ? (JSON.parse(value) as string[]) : [value];
      }),
    ),
  );

/** Shorter ones are parts of other words. */
const TELLING_LENGTH = 7;

/** What of a clinic's typed texts stands anywhere in its copy. */
export const findLeaks = (services: Services, organizationId: string, copyId: string): string[] => {
  const texts = [...typedTexts(rowsOf(services, organizationId))].filter(Boolean);
  const copied = new Set(
    rowsOf(services, copyId).flatMap(({ row }) => Object.values(row).filter((value) => typeof value === 'string')),
  );
  const whole = [...copied].join('\n');
  return texts.filter((text) => copied.has(text) || (text.length >= TELLING_LENGTH && whole.includes(text)));
};
