import { useValue } from '@legendapp/state/react';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { View } from 'react-native';
import { AlertStrip } from '../../components/AlertStrip';
import { useLiveQuery } from '../../library/data/liveQueries';
import { persistedDevice$ } from '../../library/storage/persisted';

/** By id; remembered on this device, whoever uses it. */
const dismissedSystemAlerts = persistedDevice$<Record<string, true>>('dismissedSystemAlerts', {});

const buildAlertsQuery = (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('system_alerts as alert')
    .innerJoin('alert_translations as translation', 'translation.alert_id', 'alert.id')
    .where('translation.locale', '=', 'ar_SY')
    // Those are for people who are not signed in.
    .where((where) => where.or([where('alert.audience', 'is', null), where('alert.audience', '!=', 'unauthenticated')]))
    .orderBy('alert.updated_at', 'desc')
    .select(['alert.id', 'alert.level', 'alert.dismissibility', 'alert.expires_at', 'translation.message']);

const isOver = (expiresAt: string | null) => expiresAt !== null && Date.parse(expiresAt) <= Date.now();

/** What the operators have to tell everybody. */
export function SystemAlertsBanner() {
  const { data = [] } = useLiveQuery(buildAlertsQuery, 'system-alerts');
  const dismissed = useValue(dismissedSystemAlerts);
  const shown = data.filter(({ id, expires_at }) => !dismissed[id] && !isOver(expires_at));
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
