/*
 * Checks the helpers that tell metadata versions apart, convert and format them, and label
 * operations. The inputs include missing, older and unknown values, because stored entries may
 * hold any of them.
 */
import type { AuditMetadataV2 } from '@quorvelane/domain/auditEntries';
import { expect, it } from 'vitest';
import {
  auditMetadataToV1,
  formatAuditLogTimestamp,
  formatMetadataChanges,
  getAuditLogSummary,
  getOperationColor,
  isAuditMetadataV2,
} from './auditRows';

it('recognises metadata of version 2', () => {
  // The version must be the number 2; the string is refused.
  expect([null, 'text', { v: 1 }, { v: '2' }, { v: 2 }].map(isAuditMetadataV2)).toEqual([
    false,
    false,
    false,
    false,
    true,
  ]);
});

it('converts metadata of version 2 to version 1', () => {
  const snapshot = { id: 'a', name: 'new', amount: 5 };
  const metadata: AuditMetadataV2 = {
    v: 2,
    snapshot,
    diff: { name: { before: 'old', after: 'new' }, gone: { before: 1, after: null } },
  };
  const updated = auditMetadataToV1(metadata, 'UPDATE');
  // `before` is the snapshot with the old values laid over it. `gone` appears there only, since
  // the snapshot no longer has it.
  expect(updated).toEqual({ before: { id: 'a', name: 'old', amount: 5, gone: 1 }, after: snapshot });
  // Identity, not just equality: the snapshot is passed on without a copy.
  expect(updated?.after).toBe(snapshot);
  expect(auditMetadataToV1(metadata, 'INSERT')).toEqual({ after: snapshot });
  expect(auditMetadataToV1(metadata, 'DELETE')).toEqual({ before: snapshot });
  expect(auditMetadataToV1(metadata, 'TRUNCATE')).toBeUndefined();
  expect(auditMetadataToV1({ v: 2 }, 'UPDATE')).toEqual({ before: {}, after: {} });
  const older = { before: { name: 'old' } };
  // Older metadata comes back untouched, even without an `after`.
  expect(auditMetadataToV1(older, 'UPDATE')).toBe(older);
});

it('lists all columns for version 1, and none for version 2', () => {
  const metadata = { before: { note: 'a', gender: null, email: 'x' }, after: { last_name: 'عيد', email: 'x' } };
  // Columns of `before` come first, then those found only in `after`. `gender` counts as changed
  // because null differs from an absent value, although both read the same.
  expect(formatMetadataChanges('patient_profiles', metadata, 'ar-SY')).toEqual([
    { field: 'note', label: 'ملاحظات', before: 'a', after: 'لا يوجد', changed: true },
    { field: 'gender', label: 'الجنس', before: 'لا يوجد', after: 'لا يوجد', changed: true },
    { field: 'email', label: 'البريد الإلكتروني', before: 'x', after: 'x', changed: false },
    { field: 'last_name', label: 'الكنية', before: 'لا يوجد', after: 'عيد', changed: true },
  ]);
  expect(formatMetadataChanges('patient_profiles', { v: 2, snapshot: { note: 'a' } }, 'ar-SY')).toEqual([]);
  expect(formatMetadataChanges('patient_profiles', null, 'ar-SY')).toEqual([]);
});

it('has a summary and a colour for each operation', () => {
  expect(getAuditLogSummary('INSERT', 'patient_profiles')).toBe('إضافة المرضى');
  // `toString` exists on every plain object, so this catches a label lookup that also finds
  // inherited properties.
  expect(getAuditLogSummary('TRUNCATE', 'toString')).toBe('TRUNCATE toString');
  expect(['INSERT', 'UPDATE', 'DELETE', 'TRUNCATE'].map(getOperationColor)).toEqual([
    'success',
    'info',
    'error',
    'info',
  ]);
});

it('formats timestamps', () => {
  // Noon in UTC on the first falls in March in every time zone.
  expect(formatAuditLogTimestamp('2026-03-01T12:00:00.000Z', 'ar-SY')).toMatch(/آذار ٢٠٢٦/);
});
