import { useMemo, useState } from 'react';
import { skipToken, useLiveQuery, useSystemStatus } from '#/library/data/liveQueries';
import { useStableValue } from '#/library/permissions/useStableValue';
import { useOrganization } from '#/library/user/organizationContext';
import {
  type ClinicPreset,
  presetScheduleFormValues,
  type SchedulesFormValues,
} from '#/records/schedules/week/scheduleWeek';
import { useIsMemberSchedulesEnabled } from '#/records/schedules/week/useIsMemberSchedulesEnabled';
import type { ScheduleSubjectInfo } from '#/records/schedules/week/useScheduleSubjects';
import { memberSubject, orgStoredSubject, orgSubject } from '#/records/schedules/week/weekRows';
import { createBuildClinicHoursQuery, inOrgMemberSchedulesQuery } from '#/records/schedules/workScheduleQueries';
import { textOfSubject } from './mergeFreshSubjects';

type StoredSchedules = {
  /** The stored hours. Whatever differs from them is a change. */
  storedValues: SchedulesFormValues;
  /** The hours with which a form begins. A clinic without any gets proposed ones. */
  initialValues: SchedulesFormValues;
};

/** The weeks of these subjects, in their order; null until all of them have been downloaded and read. */
export const useStoredSchedules = (
  subjects: readonly ScheduleSubjectInfo[],
  clinicPreset: ClinicPreset | undefined,
): StoredSchedules | null => {
  const { organizationId } = useOrganization();
  const { isFirstSyncCompleted } = useSystemStatus();
  const hasMembers = useIsMemberSchedulesEnabled();
  const { data: clinicRows } = useLiveQuery(createBuildClinicHoursQuery(organizationId), 'schedule:clinic-hours');
  const { data: memberRows } = useLiveQuery(
    hasMembers ? inOrgMemberSchedulesQuery(organizationId) : skipToken,
    'schedule:member-hours',
  );
  const asked = { clinicPreset, subjects: subjects.map(({ memberId, canEdit }) => ({ memberId, canEdit })) };
  const wanted = useStableValue(JSON.stringify(asked), asked);

  // If a colleague removes the hours meanwhile, none are proposed: the next save would store them.
  const [hadHours, setHadHours] = useState(false);
  if (!hadHours && clinicRows && clinicRows.length > 0) setHadHours(true);

  return useMemo(() => {
    if (!isFirstSyncCompleted || !clinicRows || (hasMembers && !memberRows)) return null;
    const stored = wanted.subjects.map(({ memberId }) =>
      memberId
        ? memberSubject(memberId, memberRows?.filter(({ member_id }) => member_id === memberId) ?? [])
        : orgStoredSubject(clinicRows),
    );
    const proposed = wanted.clinicPreset
      ? { memberId: null, ...presetScheduleFormValues(wanted.clinicPreset) }
      : orgSubject([]);
    const isUnset = clinicRows.length === 0 && !hadHours;
    return {
      storedValues: { subjects: stored },
      initialValues: {
        subjects: stored
          .map((subject, index) =>
            isUnset && subject.memberId === null && wanted.subjects[index]?.canEdit ? proposed : subject,
          )
          .map((subject) => ({ ...subject, begunWith: textOfSubject(subject) })),
      },
    };
  }, [wanted, clinicRows, memberRows, hasMembers, isFirstSyncCompleted, hadHours]);
};
