/*
 * Lists the system alerts and their translations for operators. Both procedures pair a fixed
 * select with a request's filters and order, which `listInput` checks against the field maps
 * below.
 */
import type { StoredRow } from '@quorvelane/domain/tables';
import { listInput, listRows } from '../../operators/listing.ts';
import { toAlertTranslation, toSystemAlert } from '../../operators/systemAlerts.ts';
import { operator, router } from '../base.ts';

const times = { created_at: 'instant', updated_at: 'instant' } as const;
/**
 * A request may filter and sort by these fields; one that names another is refused. The type tells
 * how a field's values are compared, so 'instant' fields take dates.
 */
const alertFields = {
  id: 'text',
  level: 'text',
  audience: 'text',
  dismissibility: 'text',
  expires_at: 'instant',
  ...times,
} as const;
const translationFields = { id: 'text', alert_id: 'text', locale: 'text', message: 'text', ...times } as const;

/** The operators' notices to everybody. They are written by `tx.upload`. */
export const systemAlertsRouter = router({
  list: operator('systemAlerts.list')
    .input(listInput(alertFields))
    .query(({ ctx: { services }, input }) => ({
      data: listRows<StoredRow<'system_alerts'>>(services.store, 'select * from system_alerts', input).map(
        toSystemAlert,
      ),
    })),
});

/**
 * Kept apart from the alerts: the console fetches the texts by `alert_id` and joins them itself.
 */
export const alertTranslationsRouter = router({
  list: operator('alertTranslations.list')
    .input(listInput(translationFields))
    .query(({ ctx: { services }, input }) => ({
      data: listRows<StoredRow<'alert_translations'>>(services.store, 'select * from alert_translations', input).map(
        toAlertTranslation,
      ),
    })),
});
