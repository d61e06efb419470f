import { useValue } from '@legendapp/state/react';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { View } from 'react-native';
import { AlertStrip } from '#/components/AlertStrip';
import { serverNow } from '#/library/api/serverClock';
import { useLiveQuery } from '#/library/data/liveQueries';
import { minute$ } from '#/library/locale/deviceLocale';
import { persistedDevice$ } from '#/library/storage/persisted';

/** The ids of dismissed alerts, for all users of this device. */
const dismissedSystemAlerts = persistedDevice$<Record<string, true>>('dismissedSystemAlerts', {});

const buildAlertsQuery = (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('system_alerts as alert')
    // These alerts are shown on the sign-in pages only.
    .where((where) => where.or([where('alert.audience', 'is', null), where('alert.audience', '!=', 'unauthenticated')]))
    .orderBy('alert.updated_at', 'desc')
    .select(['alert.id', 'alert.level', 'alert.dismissibility', 'alert.expires_at'])
    .select((alert) =>
      alert
        .selectFrom('alert_translations as text')
        .whereRef('text.alert_id', '=', 'alert.id')
        .where('text.message', '!=', '')
        // Prefer Arabic, or else take any other language.
        .orderBy((text) => text('text.locale', '=', 'ar_SY'), 'desc')
        .orderBy('text.locale')
        .select('text.message')
        .limit(1)
        .as('message'),
    );

/** The operators' alerts for all users. */
export function SystemAlertsBanner() {
  const { data = [] } = useLiveQuery(buildAlertsQuery, 'system-alerts');
  const dismissed = useValue(dismissedSystemAlerts);
  // Renders again every minute: an alert may have expired.
  useValue(minute$);
  const now = serverNow();
  const shown = data.filter(
    ({ id, message, expires_at }) => message && !dismissed[id] && !(expires_at && Date.parse(expires_at) <= now),
  );
  if (shown.length === 0) return null;
  return (
    <View>
      {shown.map(({ id, level, message, dismissibility }) => (
        <AlertStrip
          key={id}
          level={level}
          message={message ?? ''}
          testID={`system-alert-${id}`}
          dismissTestID={`system-alert-dismiss-${id}`}
          onDismiss={
            dismissibility === 'dismissable' ? () => dismissedSystemAlerts.set({ ...dismissed, [id]: true }) : undefined
          }
        />
      ))}
    </View>
  );
}
