/*
 * Checks the Arabic texts of the clinic's history against the descriptions of the synced tables,
 * so a new column or enumeration value without a text fails here. The columns are flattened once,
 * when the module loads, and the first three tests filter that shared list. They collect the names
 * that break the rule and expect an empty list, so a failure prints exactly what lacks a text.
 */
import { HIDDEN_DIFF_FIELDS } from '@quorvelane/domain/auditEntries';
import { Constants } from '@quorvelane/domain/enums';
import { getTableNameLabel } from '@quorvelane/domain/tableLabels';
import { describe as describeTable, syncedTableNames } from '@quorvelane/domain/tables';
import { expect, it } from 'vitest';
import { formatFieldValue } from './formatFieldValue';
import { getFieldLabel, isShownField, referencedTable } from './getFieldLabel';

/** Columns that the history leaves out: the server's own, and those that mean nothing to people. */
const UNTOLD = new Set([
  'organization_id',
  'user_id',
  'inviter_user_id',
  'joined_using_invite_id',
  'transfer_group_id',
  'created_by_system_for_purpose',
  'metadata',
  'owner_user_id',
  'collection',
  'storage_provider',
  'storage_bucket',
  'storage_path',
  'content_hash',
  'upload_initiated_by_session_id',
]);
/** Rows of the service or of one person: no clinic's history holds them. */
const OF_NO_CLINIC = new Set([
  'resolved_permissions',
  'resolved_platform_permissions',
  'ai_suggestion_runs',
  'user_preferences',
  'user_external_calendars',
  'user_external_calendar_details',
  'external_calendar_events',
  'external_calendar_event_details',
  'tips',
  'tip_views',
  'system_alerts',
  'alert_translations',
]);

/**
 * A newly synced table is checked without a change here, unless `OF_NO_CLINIC` has it. `is` is
 * what a failure prints, such as `wallets.kind`.
 */
const columns = syncedTableNames
  .filter((table) => !OF_NO_CLINIC.has(table))
  .flatMap((table) =>
    Object.entries(describeTable(table).columns).map(([name, column]) => ({
      table,
      name,
      column,
      is: `${table}.${name}`,
    })),
  );
/**
 * The whole text has to match: one Latin letter or an empty text fails.
 */
const ARABIC = /^[\p{Script=Arabic}\p{M}\s()،]+$/u;

it('has an Arabic name for every table of a clinic', () => {
  const tables = new Set(columns.map(({ table }) => table));
  expect([...tables].filter((table) => !ARABIC.test(getTableNameLabel(table)))).toEqual([]);
});

it('has an Arabic name for every column that a member can change', () => {
  const shown = columns.filter(
    ({ name, column }) => !column.secret && !column.withheld && !HIDDEN_DIFF_FIELDS.has(name) && !UNTOLD.has(name),
  );
  // `isShownField` has to be asked as well, because `getFieldLabel` falls back to an Arabic text
  // that would match the pattern even for a column without a label.
  expect(shown.filter(({ table, name }) => !isShownField(table, name)).map(({ is }) => is)).toEqual([]);
  expect(shown.filter(({ table, name }) => !ARABIC.test(getFieldLabel(table, name))).map(({ is }) => is)).toEqual([]);
  // The reverse check: these columns must stay out of the history. A column that is only
  // `withheld` is in neither list, so it may have a label or not.
  const kept = columns.filter(({ name, column }) => column.secret || HIDDEN_DIFF_FIELDS.has(name) || UNTOLD.has(name));
  expect(kept.filter(({ table, name }) => isShownField(table, name)).map(({ is }) => is)).toEqual([]);
  expect(getFieldLabel('patient_profiles', 'of_a_newer_server')).toMatch(ARABIC);
});

it('has an Arabic text for every value of every enumeration', () => {
  const raw = columns.flatMap(({ table, name, column, is }) =>
    column.values
      ? Constants.public.Enums[column.values].flatMap((value) => {
          // A list column gets its value in an array, as its rows hold it. A text counts as raw if
          // it equals the value, still has a piece like `no_show` or begins with `Tooth`.
          const text = formatFieldValue(table, name, column.kind === 'list' ? [value] : value, 'ar-SY');
          // Names such as "Google Drive" stay as they are.
          return text === value || /[a-z]_[a-z]|^Tooth/.test(text) ? [`${is}: ${text}`] : [];
        })
      : [],
  );
  expect(raw).toEqual([]);
});

it('says which table a column refers to', () => {
  expect(referencedTable('patient_appointments', 'assigned_chair_id')).toBe('chairs');
  expect(referencedTable('patient_appointments', 'notes')).toBeNull();
  // An unknown table has no columns, and the inherited `toString` doesn't count as one.
  expect(referencedTable('of_a_newer_server', 'toString')).toBeNull();
});
