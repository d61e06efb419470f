import type { AuditMetadataV2, AuditValues, RelatedNames } from '@quorvelane/domain/auditEntries';
import { DAY_MS } from '@quorvelane/domain/durations';
import { type SpokenGender, spokenGenderOf } from '@quorvelane/domain/spokenGender';
import type { ToothNumberingSystem } from '#/records/teeth/toothIds';
import { getFullName } from '#/utils/getFullName';
import { formatFieldValue, type ValueSurroundings } from '../labels/formatFieldValue';
import { referencedTable } from '../labels/getFieldLabel';
import { isEmptyValue, rowTitle } from '../model/changes';

export const toNumber = (value: unknown): number | null => {
  const number = typeof value === 'string' && value.trim() ? Number(value) : value;
  return typeof number === 'number' && Number.isFinite(number) ? number : null;
};

export const toCurrency = (value: unknown): string | null => (typeof value === 'string' ? value : null);

/** Null for an empty text, as for any other type. */
export const toText = (value: unknown): string | null => (typeof value === 'string' && value ? value : null);

const toRecord = (value: unknown): AuditValues =>
  typeof value === 'object' && value !== null && !Array.isArray(value) ? (value as AuditValues) : {};

const toTexts = (value: unknown): Record<string, string> =>
  Object.fromEntries(Object.entries(toRecord(value)).filter((entry): entry is [string, string] => !!toText(entry[1])));

const tidyRelated = (value: unknown): RelatedNames => {
  const { patient, treatment, treatmentType, lab, memberNames, names } = toRecord(value);
  const { id, firstName, lastName, gender } = toRecord(patient);
  const tidyName = (type: unknown) => ({ name: toText(toRecord(type).name) });
  return {
    patient: {
      id: toText(id) ?? undefined,
      firstName: toText(firstName),
      lastName: toText(lastName),
      gender: toText(gender),
    },
    treatment: {
      id: toText(toRecord(treatment).id) ?? undefined,
      treatmentType: tidyName(toRecord(treatment).treatmentType),
      currency: toText(toRecord(treatment).currency),
    },
    treatmentType: tidyName(treatmentType),
    lab: tidyName(lab),
    memberNames: toTexts(memberNames),
    names: toTexts(names),
  };
};

/** An entry's metadata, with the clinic's way to number teeth. */
type ToldMetadata = AuditMetadataV2 & Pick<ValueSurroundings, 'toothNumbering'>;

/** Makes metadata safe to read: a value of an unexpected type is treated as missing. */
export const tidyMetadata = (metadata: AuditMetadataV2, toothNumbering?: ToothNumberingSystem): ToldMetadata => ({
  toothNumbering,
  v: metadata.v,
  snapshot: toRecord(metadata.snapshot),
  diff: Object.fromEntries(Object.entries(toRecord(metadata.diff)).map(([field, change]) => [field, toRecord(change)])),
  actor: { gender: toText(toRecord(metadata.actor).gender) },
  related: tidyRelated(metadata.related),
});

export const genderOfActor = ({ actor }: AuditMetadataV2): SpokenGender | null =>
  actor?.gender === 'female' || actor?.gender === 'male' ? actor.gender : null;

export type Patient = { id: string | null; name: string | null; gender: string | null };

export const patientOf = ({ snapshot, related }: AuditMetadataV2, ownId?: unknown): Patient => {
  const { id, firstName, lastName, gender } = related?.patient ?? {};
  return {
    id: id ?? toText(ownId),
    name: getFullName({ first_name: firstName, last_name: lastName }) || null,
    gender: gender ?? spokenGenderOf(toText(snapshot?.gender)),
  };
};

export const treatmentNameOf = ({ related }: AuditMetadataV2): string | null =>
  related?.treatmentType?.name || related?.treatment?.treatmentType?.name || null;

export const surroundingsOf = ({ snapshot, related, toothNumbering }: ToldMetadata): ValueSurroundings => ({
  toothNumbering,
  names: { ...related?.names, ...related?.memberNames },
  row: snapshot,
});

/** The formatted value of a column; null if it is empty, or an id without a name. */
export const sayValue = (table: string, field: string, metadata: AuditMetadataV2, locale: string): string | null => {
  const value = metadata.snapshot?.[field];
  const surroundings = surroundingsOf(metadata);
  if (isEmptyValue(value)) return null;
  if (referencedTable(table, field)) return surroundings.names?.[String(value)] ?? null;
  return formatFieldValue(table, field, value, locale, surroundings) || null;
};

/**
 * The columns that make up the title of a row without a name. The values of several lists are joined by commas, those
 * within one list by a dash, as the start and end of a period.
 */
const NAMING_COLUMNS: Readonly<Record<string, readonly (readonly string[])[]>> = {
  patient_profile_label_associations: [['patient_profile_label_id']],
  treatment_label_associations: [['treatment_label_id']],
  treatment_tooth_associations: [['tooth_id']],
  todo_reminders: [['todo_id']],
  filled_forms: [['form_template_version_id']],
  form_template_versions: [['form_template_id']],
  org_phone_numbers: [['value']],
  wallet_bank_details: [['wallet_id']],
  currency_rates: [['one_of_currency', 'equals_x_of_currency']],
  organization_work_schedules: [['day_of_week'], ['starts_at', 'ends_at']],
  member_work_schedules: [['organization_association_id'], ['day_of_week'], ['starts_at', 'ends_at']],
  member_blocked_times: [['member_id'], ['reason'], ['starts_at', 'ends_at']],
  member_scheduling_preferences: [['member_id']],
};

/** The first and last day of an absence. Its `end_date` is the day after the last one. */
const sayDays = ({ snapshot }: AuditMetadataV2, locale: string): string | null => {
  const [start, end] = [snapshot?.start_date, snapshot?.end_date].map((day) => Date.parse(toText(day) ?? ''));
  if (start === undefined || Number.isNaN(start)) return null;
  const last = end === undefined || Number.isNaN(end) ? start : Math.max(start, end - DAY_MS);
  const days = [start, last].map((day) => new Date(day).toISOString().slice(0, 10));
  return [...new Set(days)]
    .map((day) => formatFieldValue('member_blocked_times', 'start_date', day, locale))
    .join(' – ');
};

/** A title from `NAMING_COLUMNS`: in parentheses where it consists of several facts, which are no name. */
const titleOfColumns = (table: string, metadata: AuditMetadataV2, locale: string): string | null => {
  const groups = Object.hasOwn(NAMING_COLUMNS, table) ? (NAMING_COLUMNS[table] ?? []) : [];
  const days = table === 'member_blocked_times' ? sayDays(metadata, locale) : null;
  const facts = groups
    .map((fields) => {
      if (days && fields.includes('starts_at')) return days;
      return [...new Set(fields.map((field) => sayValue(table, field, metadata, locale)))].filter(Boolean).join(' – ');
    })
    .filter(Boolean);
  if (facts.length === 0) return null;
  return groups.length > 1 ? `(${facts.join('، ')})` : facts.join('، ');
};

/** Tables whose `name` or `title` is no use as a title: a clinic has one organization, and a person's title is "Dr". */
const UNNAMED_TABLES: ReadonlySet<string> = new Set(['organizations', 'user_profiles']);

/** Removed from titles: its Latin letters would move to the wrong end of an Arabic name. */
const FILE_ENDING = /\.(pdf|png|jpe?g|heic|webp|gif|bmp|tiff?|dcm|stl|docx?|xlsx?)$/i;

/** File names from cameras, which are left out: "photo-1798394604678", "IMG_20261227_101500". */
const NUMBERED_FILE = /^[\w-]*\d{8}[\w-]*$/;
const FILE_TABLES: ReadonlySet<string> = new Set(['patient_documents', 'files']);

/** The name under which people know the row. */
export const titleOf = (table: string, metadata: AuditMetadataV2, locale: string): string | null => {
  const name = UNNAMED_TABLES.has(table) ? undefined : rowTitle(metadata.snapshot)?.replace(FILE_ENDING, '');
  const isNumbered = name !== undefined && FILE_TABLES.has(table) && NUMBERED_FILE.test(name);
  return (
    (isNumbered ? null : name) ??
    titleOfColumns(table, metadata, locale) ??
    (table.startsWith('treatment_type') ? treatmentNameOf(metadata) : null)
  );
};
