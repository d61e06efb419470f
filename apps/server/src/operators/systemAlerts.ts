import type { StoredRow } from '@quorvelane/domain/tables';
import type { AlertTranslation, SystemAlert } from '@quorvelane/superadmin-db/tables';

const toDate = (instant: string | null) => new Date(instant ?? 0);

/** An alert as the console reads it. */
export const toSystemAlert = (row: StoredRow<'system_alerts'>): SystemAlert => ({
  id: row.id,
  level: row.level as SystemAlert['level'],
  audience: (row.audience ?? 'all') as SystemAlert['audience'],
  dismissibility: row.dismissibility as SystemAlert['dismissibility'],
  expires_at: row.expires_at ? new Date(row.expires_at) : null,
  created_at: toDate(row.created_at),
  updated_at: toDate(row.updated_at),
});

export const toAlertTranslation = (row: StoredRow<'alert_translations'>): AlertTranslation => ({
  id: row.id,
  alert_id: row.alert_id ?? '',
  locale: row.locale as AlertTranslation['locale'],
  message: row.message ?? '',
  created_at: toDate(row.created_at),
  updated_at: toDate(row.updated_at),
});
