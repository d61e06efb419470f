/*
 * Connects the form's layer to its shared state, the permissions and the database. What
 * `blockedTimeForm$` holds decides everything here: with `existing` the form edits that row and
 * can delete it, without it a new row is begun from `prefill`. Submitting stores the row first and
 * then looks for visits in the closed time, because that search reads the row back by its id.
 */
import { useValue } from '@legendapp/state/react';
import { useRefusalText } from '#/components/permissions/useRefusalText';
import { useSystem } from '#/library/data/liveQueries';
import { useCan } from '#/library/permissions/useCan';
import { viewerMemberId$ } from '#/library/permissions/viewerMember';
import { useOrganization } from '#/library/user/organizationContext';
import {
  ADD_APPOINTMENTS,
  appointmentAbilityFor,
  appointmentEditAbilityFor,
} from '#/records/appointments/appointmentAbilities';
import { deleteBlockedTime, submitBlockedTime } from '#/records/schedules/blockedTimeWrites';
import { showVisitsIn } from '../closedVisits/closedVisits';
import { VisitsButton } from '../closedVisits/VisitsButton';
import { blockedTimeForm$, closeBlockedTimeForm } from '../state/calendarForms';
import { BlockedTimeFormLayer } from './BlockedTimeFormLayer';

type Props = {
  /** The doctor with whom a new one begins. Without it, one is proposed. */
  newBlockedMemberId?: string | null;
  /** Proposes nobody for a new one: a doctor has to be chosen. */
  isMemberAsked?: boolean;
};

/** The form that `openBlockedTimeForm` opens. */
export function CalendarBlockedTimeForm({ newBlockedMemberId = null, isMemberAsked = false }: Props) {
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  const { isOpen, existing, prefill, isAllDay } = useValue(blockedTimeForm$);
  const viewerMembershipId = useValue(viewerMemberId$);
  // Editing is judged by whose time it is and who is looking, adding by one general ability. The
  // result doesn't hide the form: it only decides whether a refusal is passed on.
  const { ok, reasons } = useCan(
    existing
      ? appointmentEditAbilityFor(existing.assigned_organization_member_id, viewerMembershipId)
      : ADD_APPOINTMENTS,
  );
  const refusal = useRefusalText(
    reasons,
    existing ? 'ليس لديك صلاحية لتعديل هذه الفترة' : 'ليس لديك صلاحية لإضافة فترة بلا مواعيد',
  );
  // Asked without any member, so the answer doesn't depend on whose time is open in the form.
  const canSelectMember = useCan(appointmentAbilityFor(existing ? 'edit' : 'add', null, null)).ok;
  return (
    <BlockedTimeFormLayer
      isOpen={isOpen}
      onOpenChange={(isWanted) => !isWanted && closeBlockedTimeForm()}
      existing={existing}
      prefill={prefill}
      defaultAllDay={isAllDay}
      onAllDayChange={(isWanted) => blockedTimeForm$.isAllDay.set(isWanted)}
      newBlockedMemberId={newBlockedMemberId}
      isMemberAsked={isMemberAsked && !existing}
      viewerMembershipId={viewerMembershipId}
      canSelectMember={canSelectMember}
      visits={existing && <VisitsButton blockedTimeId={existing.id} />}
      refusal={ok ? undefined : refusal}
      onSubmit={async (submission) => {
        // Must be awaited, since a new row has its id only from here. The search after it isn't
        // awaited: the submission doesn't wait for it, and a failed search is logged and counts as
        // no visits.
        const { blockedTimeId } = await submitBlockedTime(db, { ...submission, organizationId });
        void showVisitsIn(db, blockedTimeId);
      }}
      onDelete={existing ? () => deleteBlockedTime(db, existing.id) : undefined}
    />
  );
}
