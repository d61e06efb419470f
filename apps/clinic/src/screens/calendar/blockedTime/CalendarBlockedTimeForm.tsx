import { useValue } from '@legendapp/state/react';
import { useSystem } from '../../../library/data/liveQueries';
import { useCan } from '../../../library/permissions/useCan';
import { viewerMemberId$ } from '../../../library/permissions/viewerMember';
import { useOrganization } from '../../../library/user/organizationContext';
import { appointmentAbilityFor } from '../../../records/appointments/appointmentAbilities';
import { deleteBlockedTime, submitBlockedTime } from '../../../records/schedules/blockedTimeWrites';
import { blockedTimeForm$, closeBlockedTimeForm } from '../state/calendarForms';
import { BlockedTimeFormLayer } from './BlockedTimeFormLayer';

/** The form that `openBlockedTimeForm` opens. `newBlockedMemberId` is whom the calendar is narrowed to. */
export function CalendarBlockedTimeForm({ newBlockedMemberId = null }: { newBlockedMemberId?: string | null }) {
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  const { isOpen, existing, prefill, isAllDay } = useValue(blockedTimeForm$);
  const canSelectMember = useCan(appointmentAbilityFor(existing ? 'edit' : 'add', null, null)).ok;
  return (
    <BlockedTimeFormLayer
      isOpen={isOpen}
      onOpenChange={(isWanted) => !isWanted && closeBlockedTimeForm()}
      existing={existing}
      prefill={prefill}
      defaultAllDay={isAllDay}
      newBlockedMemberId={newBlockedMemberId}
      viewerMembershipId={useValue(viewerMemberId$)}
      canSelectMember={canSelectMember}
      onSubmit={(submission) => submitBlockedTime(db, { ...submission, organizationId })}
      onDelete={existing ? () => deleteBlockedTime(db, existing.id) : undefined}
    />
  );
}
