import { useValue } from '@legendapp/state/react';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import { ProgressStrip } from '#/components/lists/ProgressStrip';
import { skipToken, useLiveQuery, useSystemStatus, watchesTables } from '#/library/data/liveQueries';
import { useLocale } from '#/library/locale/LocaleProvider';
import { importProgress$ } from './importProgress';

const UNSENT_IMPORTS = sql<{ count: number }>`(
  SELECT count(*) AS count FROM ps_crud
  WHERE data ->> 'type' = 'patient_profiles' AND data ->> 'op' = 'PUT'
  GROUP BY tx_id HAVING count(*) > 1
)`;

/** The number of imported patients who wait to be uploaded, or null. Those stored in one transaction were imported. */
const buildUnsentImportsQuery = (db: Kysely<ClinicDatabase>) =>
  watchesTables(
    db.selectFrom(UNSENT_IMPORTS.as('imports')).select(({ fn }) => fn.sum<number | null>('count').as('count')),
    ['ps_crud'],
  );

/** How far imported patients are on their way: to this device, and from there to the server. */
export function ImportProgress() {
  const storing = useValue(importProgress$);
  const { connected, pendingUploadCount } = useSystemStatus();
  // This query reads the whole upload queue, which may be long: the list's own rows come first.
  const { data } = useLiveQuery(pendingUploadCount > 1 ? buildUnsentImportsQuery : skipToken, undefined, {
    canWait: true,
  });
  const { numberFormatter } = useLocale();
  const count = storing?.count ?? data?.[0]?.count;
  if (!count) return null;
  const sending = connected
    ? 'حُفظوا على هذا الجهاز، ونرسلهم إلى السحابة.'
    : 'حُفظوا على هذا الجهاز، وسنرسلهم إلى السحابة عند عودة الاتصال.';
  return (
    <ProgressStrip
      value={storing?.done ?? null}
      label="تقدّم الاستيراد"
      testID="import-progress"
      message={`المرضى المستوردون (${numberFormatter.format(count)}): ${storing ? 'نحفظهم على هذا الجهاز…' : sending}`}
    />
  );
}
