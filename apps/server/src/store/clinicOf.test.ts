/*
 * Looks up the clinic of rows from several tables in a small set of rows in memory: directly,
 * through one or more parents, past a parent that is gone, and for rows that have none.
 */
import type { TableName } from '@quorvelane/domain/tables';
import { expect, it } from 'vitest';
import { clinicOf, type ReadRow } from './clinicOf.ts';

/**
 * Keyed by table and id. No key ends in "gone", so reading such a parent gives undefined.
 */
const rows: Record<string, Record<string, unknown>> = {
  'patient_profiles/patient': { organization_id: 'clinic' },
  'user_organization_associations/doctor': { organization_id: 'clinic' },
  'treatments/treatment': { patient_profile_id: 'patient' },
  'treatments/orphan': { patient_profile_id: 'gone', assigned_organization_member_id: 'doctor' },
  'lab_work_items/crown': { treatment_id: 'treatment' },
};
const read: ReadRow = (table, id) => rows[`${table}/${id}`];

// The orphan's note leads to `treatments/orphan`; its patient "gone" yields nothing, so the clinic
// can come only from the member "doctor".
it.each<[string, TableName, Record<string, unknown>, string | null]>([
  ['a clinic', 'organizations', { id: 'clinic' }, 'clinic'],
  ['a note, through treatment and patient', 'treatment_notes', { treatment_id: 'treatment' }, 'clinic'],
  ['an amount, through lab work', 'lab_work_item_other_currency_amounts', { lab_work_item_id: 'crown' }, 'clinic'],
  ['a note on a treatment whose patient is gone', 'treatment_notes', { treatment_id: 'orphan' }, 'clinic'],
  [
    'the history of a deleted appointment',
    'patient_appointment_status_events',
    { patient_appointment_id: 'gone', changed_by_member_id: 'doctor' },
    'clinic',
  ],
  ['a service offered to all', 'treatment_types', { organization_id: null }, null],
  ["a user's own row", 'user_preferences', { user_id: 'user' }, null],
  ['a row without its parents', 'treatment_notes', { treatment_id: 'gone' }, null],
])('the clinic of %s', (_, table, row, clinic) => {
  // `toBe` tells null from undefined, so a row without a clinic must give null itself.
  expect(clinicOf(read, table, row)).toBe(clinic);
});
