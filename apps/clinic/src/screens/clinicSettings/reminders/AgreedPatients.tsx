/*
 * Shows a note on how many of the clinic's patients have agreed to messages, kept up to date by a
 * live query over local data.
 */
import { useMemo } from 'react';
import { PreferenceNote } from '#/components/preferences/PreferenceHeading';
import { useLiveQuery, useSystemStatus } from '#/library/data/liveQueries';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useOrganization } from '#/library/user/organizationContext';
import { createBuildConsentCountQuery } from './createBuildConsentCountQuery';

/** How many patients have agreed to messages: others get none. */
export function AgreedPatients() {
  const { organizationId } = useOrganization();
  const { numberFormatter } = useLocale();
  const { isFirstSyncCompleted } = useSystemStatus();
  // Keeps the same query builder between renders until the clinic changes.
  const build = useMemo(() => createBuildConsentCountQuery(organizationId), [organizationId]);
  // The query yields a single row of two counts; without data, `count` is undefined and nothing is
  // shown.
  const [count] = useLiveQuery(build, 'reminders:consents', { canWait: true }).data ?? [];
  // Counts taken before the first sync has completed could be too low. A clinic without patients
  // gets no note either, rather than one saying that nobody has agreed.
  if (!count?.patients || !isFirstSyncCompleted) return null;
  return (
    <PreferenceNote>
      {count.agreed > 0
        ? `المرضى الذين وافقوا على تلقّيها: ${numberFormatter.format(count.agreed)} من ${numberFormatter.format(count.patients)}.`
        : 'لم يوافق أيّ مريض على تلقّيها بعد. تُسجَّل الموافقة في بيانات المريض، عند رقم هاتفه.'}
    </PreferenceNote>
  );
}
