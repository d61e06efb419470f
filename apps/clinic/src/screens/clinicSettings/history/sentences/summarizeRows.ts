import type { AuditLogRow, AuditMetadataV2 } from '@quorvelane/domain/auditEntries';
import { getTableNameLabel } from '@quorvelane/domain/tableLabels';
import { sayCount } from '../../../../utils/sayCount';
import { isAuditMetadataV2 } from '../labels/auditRows';
import { archiveOf } from './archiveOf';
import { patientOf, tidyMetadata } from './metadata';
import { RESOURCE_NOUNS, type ResourceNoun } from './resourceNouns';

type Verb = 'added' | 'edited' | 'deleted' | 'archived' | 'unarchived';

/** What several changes come to; `about` is the one that names the patient or member whom all of them concern. */
export type Summary =
  | { kind: 'rights' | 'memberHours' | 'clinicHours'; about: AuditMetadataV2 }
  | { kind: 'together'; verb: Verb; tableName: WholeTable; about: AuditMetadataV2; others: string }
  | { kind: 'alike'; verb: Verb; things: string; about: AuditMetadataV2 | null }
  | { kind: 'mixed'; changes: string; areas: string; about: AuditMetadataV2 | null };

/** These are saved in several rows that say little one by one. */
const SAVED_AS_ONE: Readonly<Record<string, 'rights' | 'memberHours' | 'clinicHours'>> = {
  permission_overrides: 'rights',
  user_organization_associations: 'rights',
  member_work_schedules: 'memberHours',
  organization_work_schedules: 'clinicHours',
};

/** What other records come with, the most telling first. */
const WHOLE_TABLES = ['patient_profiles', 'treatments', 'patient_appointments'] as const;
type WholeTable = (typeof WHOLE_TABLES)[number];

const CHANGES = { one: 'تغييرًا واحدًا', two: 'تغييرين', few: 'تغييرات', many: 'تغييرًا', other: 'تغيير' };
const MAX_AREAS = 3;
const OTHER_AREAS = 'غيرها';

const metadataOf = ({ metadata }: AuditLogRow): AuditMetadataV2 | null =>
  isAuditMetadataV2(metadata) ? tidyMetadata(metadata) : null;

const verbOf = (row: AuditLogRow, metadata: AuditMetadataV2 | null): Verb => {
  if (row.operation === 'INSERT') return 'added';
  if (row.operation === 'DELETE') return 'deleted';
  return (metadata && archiveOf(metadata)) ?? 'edited';
};

const nounOf = (tableName: string): ResourceNoun | undefined =>
  Object.hasOwn(RESOURCE_NOUNS, tableName) ? RESOURCE_NOUNS[tableName] : undefined;

type Formats = { formatCount: (count: number) => string; joinTexts: (texts: string[]) => string };

/** Says in one sentence's worth of words what somebody did at once. */
export const summarizeRows = (rows: readonly AuditLogRow[], { formatCount, joinTexts }: Formats): Summary => {
  const entries = rows.map((row) => ({ row, metadata: metadataOf(row) }));
  const counts = new Map<string, number>();
  for (const { table_name } of rows) counts.set(table_name, (counts.get(table_name) ?? 0) + 1);
  const tables = [...counts.keys()];

  const savedAs = new Set(
    tables.map((table) => (Object.hasOwn(SAVED_AS_ONE, table) ? SAVED_AS_ONE[table] : undefined)),
  );
  const [kind] = savedAs;
  const first = entries.find(({ metadata }) => metadata)?.metadata;
  if (kind && savedAs.size === 1 && first) return { kind, about: first };

  const patients = entries.map(({ metadata }) => metadata && patientOf(metadata, null));
  const isOnePatient = patients.every((patient) => patient?.id && patient.name && patient.id === patients[0]?.id);
  const about = (isOnePatient && first) || null;

  const count = (table: string, isAfterPreposition = false) => {
    const noun = nounOf(table);
    if (!noun) return getTableNameLabel(table);
    const words = isAfterPreposition ? { ...noun, one: noun.other } : noun;
    return sayCount(counts.get(table) ?? 0, words, formatCount);
  };

  const verbs = new Set(entries.map(({ row, metadata }) => verbOf(row, metadata)));
  const [verb] = verbs;
  if (verb && verbs.size === 1) {
    const whole = verb === 'added' || verb === 'deleted' ? WHOLE_TABLES.find((table) => counts.has(table)) : undefined;
    const main = entries.find(({ row }) => row.table_name === whole)?.metadata;
    if (about && whole && main && counts.get(whole) === 1 && tables.length > 1) {
      const others = joinTexts(tables.filter((table) => table !== whole).map((table) => count(table, true)));
      return { kind: 'together', verb, tableName: whole, about: main, others };
    }
    if (tables.length <= MAX_AREAS)
      return { kind: 'alike', verb, things: joinTexts(tables.map((table) => count(table))), about };
  }
  const areas = [...new Set(tables.map(getTableNameLabel))];
  const named = areas.length > MAX_AREAS ? [...areas.slice(0, MAX_AREAS - 1), OTHER_AREAS] : areas;
  return { kind: 'mixed', changes: sayCount(rows.length, CHANGES, formatCount), areas: joinTexts(named), about };
};
