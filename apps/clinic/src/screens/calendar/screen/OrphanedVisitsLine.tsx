/*
 * Finds the next coming appointment of a doctor who has left, and renders a warning line for it. A
 * press first sets the filters to that doctor and then reveals the appointment.
 */
import { useValue } from '@legendapp/state/react';
import { HOUR_MS } from '@quorvelane/domain/durations';
import UserX from 'lucide-react-native/icons/user-x';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { useLiveQuery } from '#/library/data/liveQueries';
import { minute$ } from '#/library/locale/deviceLocale';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useCan } from '#/library/permissions/useCan';
import { useOrganization } from '#/library/user/organizationContext';
import { COMING_VISITS, createBuildOrphanedVisitsQuery } from '#/records/appointments/comingVisits';
import { getFullName } from '#/utils/getFullName';
import { sayCount } from '#/utils/sayCount';
import { type AppointmentFilters, clearedFilters } from '../filters/calendarFilters';
import type { SearchJumpTarget } from '../search/searchRowWhen';
import { ShowLine } from './ShowLine';

type Props = { setFilters: (patch: Partial<AppointmentFilters>) => void; reveal: (target: SearchJumpTarget) => void };

/** Warns that a doctor who has left the clinic still has coming appointments, and leads to the next of them. */
export function OrphanedVisitsLine({ setFilters, reveal }: Props) {
  const { organizationId } = useOrganization();
  const { numberFormatter } = useLocale();
  const canTakeOver = useCan({ on: 'non_own_appointments', action: 'edit' }).ok;
  // Rounded down to the full hour, so the query's text changes once an hour instead of every
  // minute: 10:00 and 10:59 UTC both give 10:00.
  const thisHour = useValue(() => Math.floor(minute$.get() / HOUR_MS) * HOUR_MS);
  const build = createBuildOrphanedVisitsQuery(organizationId, new Date(thisHour).toISOString());
  // One row is enough, as it carries both the appointment to open and the doctor's count.
  const next = useLiveQuery(build, 'calendar:orphaned-visits', { canWait: true }).data?.[0];
  // Whoever may not edit the appointments of others sees nothing, since they couldn't take these
  // over.
  if (!next || !canTakeOver) return null;
  const { id, doctor_id, count, starts_at } = next;
  const show = () => {
    // The cleared filters are spread first, so no earlier filter can keep the appointment hidden
    // once it is revealed.
    setFilters({ ...clearedFilters, assignedOrganizationMemberIds: [doctor_id] });
    reveal({ key: id, date: new Date(starts_at), isAllDay: false });
  };
  return (
    <ShowLine testID="calendar-orphaned-visits" look="warning" icon={UserX} onPress={show}>
      <SensitiveText className="min-w-0 flex-1 text-warning-800 text-xs">
        {`${sayCount(count, COMING_VISITS, numberFormatter.format)} لمن غادر العيادة: ${getFullName(next) || '(بدون اسم)'}`}
      </SensitiveText>
    </ShowLine>
  );
}
