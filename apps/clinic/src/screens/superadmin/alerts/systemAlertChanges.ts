/*
 * Provides the two changes the screen makes to alerts, creating and deleting. Each hook returns a
 * function that alters the local collections within one superadmin action and hands back that
 * action's promise.
 */
import { createSuperadminAction } from '@quorvelane/superadmin-db/transactions';
import { useCallback } from 'react';
import { createId } from '#/utils/createId';
import { useSuperadminDb } from '../frame/SuperadminDbContext';
import type { CreateAlertInput } from './alertForm';

/** Publishes an alert with its translations; settles when the server has answered. */
export const useCreateSystemAlert = () => {
  const db = useSuperadminDb();
  return useCallback(
    ({ expiresAt, translations, ...alert }: CreateAlertInput): Promise<void> => {
      // Chosen here and not by the server, since the translations need the alert's id within the
      // same action.
      const id = createId();
      const now = new Date();
      const times = { created_at: now, updated_at: now };
      const { systemAlerts, alertTranslations } = db.collections;
      return createSuperadminAction(db, () => {
        // Null must be kept apart, because `new Date(null)` would be the start of 1970 and not an
        // alert without an expiry.
        systemAlerts.insert({ id, ...alert, expires_at: expiresAt === null ? null : new Date(expiresAt), ...times });
        for (const text of translations) alertTranslations.insert({ id: createId(), alert_id: id, ...text, ...times });
      });
    },
    [db],
  );
};

/** Deletes an alert. The server deletes its translations with it. */
export const useDeleteSystemAlert = () => {
  const db = useSuperadminDb();
  return useCallback(
    (id: string): Promise<void> => createSuperadminAction(db, () => void db.collections.systemAlerts.delete(id)),
    [db],
  );
};
