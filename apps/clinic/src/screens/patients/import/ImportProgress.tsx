import { useValue } from '@legendapp/state/react';
import { useAskBeforeUnload } from '../../../components/forms/useAskBeforeUnload';
import { ProgressStrip } from '../../../components/lists/ProgressStrip';
import { skipToken, useLiveQuery, useSystemStatus } from '../../../library/data/liveQueries';
import { useLocale } from '../../../library/locale/LocaleProvider';
import { createBuildUnsentImportsQuery } from './createBuildUnsentImportsQuery';
import { importProgress$ } from './importProgress';

const buildUnsentImportsQuery = createBuildUnsentImportsQuery();

/** How far imported patients are on their way: to this device, and from there to the server. */
export function ImportProgress() {
  const storing = useValue(importProgress$);
  // Nothing of it would be there.
  useAskBeforeUnload(() => storing !== null);
  const { connected, pendingUploadCount } = useSystemStatus();
  // Goes through all that waits, which may be much: the list's own rows come first.
  const { data } = useLiveQuery(pendingUploadCount > 1 ? buildUnsentImportsQuery : skipToken, undefined, {
    isPatient: true,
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
