import { parseRoles } from '@quorvelane/domain/permissions';
import { describe, type StoredRow, type TableName } from '@quorvelane/domain/tables';
import type { AnyRow } from '../store/anyRow.ts';
import { perTable } from '../store/perTable.ts';
import type { Rows } from '../store/rows.ts';

/** What is written down at the front desk, unless the row names somebody else. */
const AT_THE_DESK: ReadonlySet<TableName> = new Set([
  'patient_profiles',
  'patient_phone_numbers',
  'patient_profile_label_associations',
  'patient_appointments',
  'patient_appointment_status_events',
  'patient_documents',
  'files',
  'filled_forms',
]);

const authorColumn = perTable(
  (table) => Object.entries(describe(table).columns).find(([, { guard }]) => guard === 'author')?.[0],
);

/** Any number that is always the same for the same id. */
export const numberOf = (id: unknown) => Number.parseInt(String(id).slice(-4), 16) || 0;

/** Who of a clinic's people would have written which row. */
export const findAuthors = (rows: Rows, organization_id: string) => {
  const members = rows.find('user_organization_associations', { organization_id }).filter(({ user_id }) => user_id);
  const userOf = new Map(members.map(({ id, user_id }) => [id, user_id as string]));
  const working = members.filter(({ disabled_at }) => !disabled_at);
  const having = (role: string) =>
    working.flatMap(({ roles, user_id }) => (parseRoles(roles).includes(role) ? (user_id as string) : []));
  const [owner = ''] = having('owner');
  const desk = having('assistant').sort();

  const doctorOf = (row: AnyRow): string | undefined => {
    const treatment = row.treatment_id ? rows.read('treatments', String(row.treatment_id)) : row;
    return userOf.get(String((treatment as StoredRow<'treatments'> | undefined)?.assigned_organization_member_id));
  };

  return {
    owner,
    /** Somebody who sits there; the same for the same id. */
    atTheDesk: (id: unknown): string => desk[numberOf(id) % desk.length] ?? owner,
    authorOf: (table: TableName, row: AnyRow, story: string): string => {
      const named = userOf.get(String(row[authorColumn(table) ?? '']));
      if (named) return named;
      if (AT_THE_DESK.has(table)) return desk[numberOf(story) % desk.length] ?? owner;
      return (table.startsWith('treatment') || table === 'lab_work_items' ? doctorOf(row) : undefined) ?? owner;
    },
  };
};

export type Authors = ReturnType<typeof findAuthors>;
