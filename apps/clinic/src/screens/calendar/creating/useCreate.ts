/*
 * Returns a function that takes the chosen kind, the dates of the selection and its span, and
 * opens the matching form with them. Only a blocked time of a viewer who can't block others skips
 * the form and is written to the database for the viewer.
 */
import type { DayTimeSpan } from '#/components/calendar/dayTime';
import { showToast } from '#/components/toast';
import { useSystem } from '#/library/data/liveQueries';
import { explainFailure } from '#/library/explainFailure';
import { createLogger } from '#/library/logging/createLogger';
import { viewerMemberId$ } from '#/library/permissions/viewerMember';
import { useOrganization } from '#/library/user/organizationContext';
import { submitBlockedTime } from '#/records/schedules/blockedTimeWrites';
import type { Times } from '#/records/schedules/timeChange';
import { showVisitsIn } from '../closedVisits/closedVisits';
import { NOBODY } from '../people/doctorLanes';
import { openAppointmentForm, openBlockedTimeForm, openTaskForm } from '../state/calendarForms';
import { calendarRights$ } from '../state/calendarRights';
import type { CreationKind } from './creationKinds';

const logger = createLogger('CalendarCreation');

/** Creates an item in empty time: opens its form, or stores it at once where there is nothing to ask. */
export const useCreate = () => {
  const { db } = useSystem();
  const { organizationId } = useOrganization();

  // Takes no lane: the time becomes the viewer's own even if it was selected in a colleague's
  // lane, which the chooser's menu says beforehand.
  const blockOwnTime = async (period: { starts_at: string; ends_at: string }) => {
    const member_id = viewerMemberId$.peek();
    // A blocked time without a member would close the whole clinic.
    if (!member_id) return;
    const values = { ...period, member_id, reason: null, start_date: null, end_date: null };
    try {
      const { blockedTimeId } = await submitBlockedTime(db, { id: null, organizationId, values });
      void showVisitsIn(db, blockedTimeId);
    } catch (error) {
      // The caller discards the promise, so a failed write has to be logged and shown here.
      logger.error('A time without appointments was not stored', error);
      showToast({ id: 'time-not-blocked', text: explainFailure(error, 'تعذّر حفظ الفترة'), tone: 'error' });
    }
  };

  return (kind: CreationKind, { startDate, endDate }: Times, { isDrawn, lane }: DayTimeSpan) => {
    const [startsAt, endsAt] = [startDate.toISOString(), endDate.toISOString()];
    // `NOBODY` marks a lane and is no member's id, so it must not reach a form as one.
    const memberId = lane === NOBODY ? undefined : lane;
    if (kind === 'appointment') openAppointmentForm({ starts_at: startsAt, ends_at: endsAt }, isDrawn, memberId);
    else if (kind === 'task') openTaskForm(null, startsAt, false, memberId);
    else if (calendarRights$.canBlockOthers.peek()) openBlockedTimeForm(null, { startsAt, endsAt }, false, memberId);
    else void blockOwnTime({ starts_at: startsAt, ends_at: endsAt });
  };
};
