import type { AuditLogRow, AuditMetadataV2 } from '@quorvelane/domain/auditEntries';
import { getTableNameLabel } from '@quorvelane/domain/tableLabels';
import { HANDED_OVER_KINDS, isOfKind } from '@quorvelane/domain/transactionKinds';
import { sayCount } from '#/utils/sayCount';
import { isAuditMetadataV2 } from '../labels/auditRows';
import { isJoining } from '../model/groups';
import { archiveOf } from './archiveOf';
import { COPY } from './copy';
import { patientOf, tidyMetadata, treatmentNameOf } from './metadata';
import { RESOURCE_NOUNS, type ResourceNoun } from './resourceNouns';

type Verb = 'recorded' | 'added' | 'edited' | 'deleted' | 'archived' | 'unarchived';
type Deed = { verb: Verb; things: string };

/** The summary of several changes; `about` is one that names the patient or member whom all of them concern. */
export type Summary =
  | {
      kind: 'joined' | 'rights' | 'memberHours' | 'clinicHours' | 'statusWithReason' | 'patient' | 'treatment';
      about: AuditMetadataV2;
    }
  | { kind: 'together'; verb: Verb; tableName: WholeTable; others: string; about: AuditMetadataV2 }
  | {
      kind: 'deeds';
      deeds: Deed[];
      isPaidByPatient: boolean;
      about: AuditMetadataV2 | null;
      /** The name of the service, if all rows are steps of one. */
      service: string | null;
    }
  | { kind: 'mixed'; changes: string; areas: string; about: AuditMetadataV2 | null };

/** Tables in which one save changes several rows that say little one by one. */
const SAVED_AS_ONE: Readonly<Record<string, 'rights' | 'memberHours' | 'clinicHours'>> = {
  permission_overrides: 'rights',
  user_organization_associations: 'rights',
  member_work_schedules: 'memberHours',
  organization_work_schedules: 'clinicHours',
};

/** Tables whose records are added or deleted together with others, the most important first. */
const WHOLE_TABLES = ['patient_profiles', 'treatments', 'patient_appointments'] as const;
type WholeTable = (typeof WHOLE_TABLES)[number];

/** Tables that people edit as one record: removing a tooth from a treatment is an edit of the treatment. */
const RECORDS = [
  {
    kind: 'treatment',
    tables: ['treatments', 'treatment_tooth_associations', 'treatment_label_associations'],
    idOf: ({ snapshot, related }: AuditMetadataV2) => related?.treatment?.id ?? snapshot?.treatment_id ?? snapshot?.id,
  },
  {
    kind: 'patient',
    tables: ['patient_profiles', 'patient_phone_numbers', 'patient_profile_label_associations'],
    idOf: (metadata: AuditMetadataV2) => patientOf(metadata).id ?? metadata.snapshot?.patient_profile_id,
  },
] as const;

const CHANGES = { one: 'تغييرًا واحدًا', two: 'تغييرين', few: 'تغييرات', many: 'تغييرًا', other: 'تغيير' };
const MAX_AREAS = 3;
const OTHER_AREAS = 'غيرها';

const metadataOf = ({ metadata }: AuditLogRow): AuditMetadataV2 | null =>
  isAuditMetadataV2(metadata) ? tidyMetadata(metadata) : null;

const verbOf = (row: AuditLogRow, metadata: AuditMetadataV2 | null): Verb => {
  // Overrides are exceptions from a role: inserting one may take a permission away.
  if (row.table_name === 'permission_overrides') return 'edited';
  if (row.operation === 'INSERT') return row.table_name === 'transactions' ? 'recorded' : 'added';
  if (row.operation === 'DELETE') return 'deleted';
  return (metadata && archiveOf(metadata)) ?? 'edited';
};

const nounOf = (tableName: string): ResourceNoun | undefined =>
  Object.hasOwn(RESOURCE_NOUNS, tableName) ? RESOURCE_NOUNS[tableName] : undefined;

type Options = {
  formatCount: (count: number) => string;
  joinTexts: (texts: string[]) => string;
  /** Whether the write has more rows than these. */
  isCut?: boolean;
};

/** Sums up the rows of one write for a single sentence. */
export const summarizeRows = (
  all: readonly AuditLogRow[],
  { formatCount, joinTexts, isCut = false }: Options,
): Summary => {
  const entries = all.map((row) => ({ row, metadata: metadataOf(row) }));
  // The label that an import creates for its records is left out, unless there is nothing else.
  const chosen = entries.filter(({ metadata }) => !metadata?.snapshot?.created_by_system_for_purpose);
  const counted = chosen.length > 0 ? chosen : entries;
  const tables = [...new Set(counted.map(({ row }) => row.table_name))];
  const first = counted.find(({ metadata }) => metadata)?.metadata;

  // With their own rows, new members write the rights that their invitation gives them.
  const joined = counted.find(({ row }) => isJoining(row));
  if (joined?.metadata) return { kind: 'joined', about: joined.metadata };

  // Changing the clinic's hours also changes those of members who have the same.
  const isClinicHours = tables.every((table) => table.endsWith('_work_schedules'));
  if (isClinicHours && tables.includes('organization_work_schedules') && first) {
    return { kind: 'clinicHours', about: first };
  }
  const savedAs = new Set(
    tables.map((table) => (Object.hasOwn(SAVED_AS_ONE, table) ? SAVED_AS_ONE[table] : undefined)),
  );
  const [kind] = savedAs;
  const members = new Set(
    counted.map(({ metadata }) => metadata?.snapshot?.user_id ?? metadata?.snapshot?.organization_association_id),
  );
  if (kind && savedAs.size === 1 && members.size === 1 && first) return { kind, about: first };
  const isStatusChange =
    tables.includes('patient_appointment_status_events') && tables.includes('patient_appointments');
  if (isStatusChange && counted.length === 2 && first) return { kind: 'statusWithReason', about: first };

  const record = RECORDS.find((one) => tables.every((table) => (one.tables as readonly string[]).includes(table)));
  const ids = new Set(counted.map(({ metadata }) => record && metadata && record.idOf(metadata)));
  const isEdited = counted.every(({ row }) => row.table_name !== record?.tables[0] || row.operation === 'UPDATE');
  if (record && isEdited && ids.size === 1 && first && record.idOf(first)) return { kind: record.kind, about: first };

  const patients = counted.map(({ metadata }) => metadata && patientOf(metadata));
  const isOnePatient = patients.every((patient) => patient?.id && patient.name && patient.id === patients[0]?.id);
  const about = (isOnePatient && first) || null;

  const arePayments = counted.every(
    ({ row, metadata }) => row.table_name !== 'transactions' || isOfKind(HANDED_OVER_KINDS, metadata?.snapshot?.kind),
  );
  const say = (rows: typeof counted, isObject: boolean) =>
    joinTexts(
      [...new Set(rows.map(({ row }) => row.table_name))].map((table) => {
        const noun = nounOf(table === 'transactions' && arePayments ? 'payment_groups' : table);
        const count = rows.filter(({ row }) => row.table_name === table).length;
        return noun
          ? sayCount(count, isObject ? noun : { ...noun, one: noun.other }, formatCount)
          : getTableNameLabel(table);
      }),
    );

  const verbs = [...new Set(counted.map(({ row, metadata }) => verbOf(row, metadata)))];
  const [verb] = verbs;
  if (verb && verbs.length === 1 && (verb === 'added' || verb === 'deleted') && tables.length > 1) {
    const whole = WHOLE_TABLES.find((table) => tables.includes(table));
    const [main, another] = counted.filter(({ row }) => row.table_name === whole);
    if (about && whole && main?.metadata && !another) {
      const others = say(
        counted.filter((entry) => entry !== main),
        false,
      );
      return { kind: 'together', verb, tableName: whole, about: main.metadata, others };
    }
  }
  if (tables.length <= MAX_AREAS) {
    const deeds = verbs.map((one) => {
      const rows = counted.filter(({ row, metadata }) => verbOf(row, metadata) === one);
      return { verb: one, things: isCut ? `${COPY.group.moreThan} ${say(rows, false)}` : say(rows, true) };
    });
    const isPaidByPatient = arePayments && tables.length === 1 && tables[0] === 'transactions';
    const services = new Set(counted.map(({ metadata }) => metadata && treatmentNameOf(metadata)));
    const areSteps = tables.length === 1 && tables[0] === 'treatment_type_steps';
    return {
      kind: 'deeds',
      deeds,
      isPaidByPatient,
      // A patient's own row needs no "of patient …" after it.
      about: tables.includes('patient_profiles') ? null : about,
      service: (areSteps && services.size === 1 && [...services][0]) || null,
    };
  }
  const areas = [...new Set(tables.map(getTableNameLabel))];
  const named = areas.length > MAX_AREAS ? [...areas.slice(0, MAX_AREAS - 1), OTHER_AREAS] : areas;
  return { kind: 'mixed', changes: sayCount(counted.length, CHANGES, formatCount), areas: joinTexts(named), about };
};
