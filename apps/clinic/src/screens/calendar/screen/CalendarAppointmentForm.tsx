import { useValue } from '@legendapp/state/react';
import { useMemo, useState } from 'react';
import type { FocusRef } from '#/components/layers/Modal.types';
import { skipToken, useLiveQuery, useSystem } from '#/library/data/liveQueries';
import { useCan } from '#/library/permissions/useCan';
import { viewerMemberId$ } from '#/library/permissions/viewerMember';
import { AppointmentRecordFormLayer } from '#/records/appointments/form/AppointmentRecordFormLayer';
import { createBuildAppointmentQuery } from '#/records/appointments/form/createBuildAppointmentQuery';
import type { SavedAppointment } from '#/records/appointments/form/useSaveAppointment';
import type { AppointmentFilters } from '../filters/calendarFilters';
import { appointmentPrefillFromFilters } from '../filters/prefillFromFilters';
import type { useInitialAppointmentFormValues } from '../filters/useInitialAppointmentFormValues';
import { filtersHidingAppointment } from '../search/filtersHidingSearchItem';
import { readSearchRows } from '../search/readSearchRows';
import { appointmentForm$, closeAppointmentForm, openAppointmentForm } from '../state/calendarForms';

type Booking = ReturnType<typeof useInitialAppointmentFormValues>;

/** The stored appointment; its last known state if it is deleted meanwhile. */
const useStoredAppointment = (id: string | undefined) => {
  const { data } = useLiveQuery(id ? createBuildAppointmentQuery(id) : skipToken, 'calendar:appointment');
  const [last, setLast] = useState(data?.[0]);
  const current = data?.[0];
  if (current && current !== last) setLast(current);
  return last?.id === id ? last : current;
};

/**
 * The initial values of a new appointment: those for which the calendar was opened, the calendar's filters, and the
 * doctor in whose lane the time was selected.
 */
const useNewAppointment = (
  filters: AppointmentFilters,
  booking: Booking['initialValues'],
  memberId: string | undefined,
) => {
  const viewerId = useValue(viewerMemberId$);
  const canAddOwnAppointment = useCan({ on: 'own_appointments', action: 'add' }).ok;
  const canAddNonOwnAppointment = useCan({ on: 'non_own_appointments', action: 'add' }).ok;
  return useMemo(() => {
    const selection = {
      patientIds: filters.patientProfileIds,
      chairIds: filters.assignedChairIds,
      memberIds: memberId ? [memberId] : filters.assignedOrganizationMemberIds,
    };
    const rights = { canAddOwnAppointment, canAddNonOwnAppointment };
    const { assigned_organization_member_id: doctorId, ...others } = booking;
    const bookedFor = Object.entries(memberId ? others : { ...others, assigned_organization_member_id: doctorId });
    return {
      ...appointmentPrefillFromFilters(selection, viewerId, rights),
      ...Object.fromEntries(bookedFor.filter(([, id]) => id)),
    };
  }, [filters, viewerId, canAddOwnAppointment, canAddNonOwnAppointment, booking, memberId]);
};

type Props = {
  filters: AppointmentFilters;
  /** Whether the calendar is shown as a list. */
  isAgenda: boolean;
  /** The patient, treatment and doctor for whom the calendar was opened. */
  booking: Booking;
  /** The day from which free times are suggested for a new appointment. */
  anchorDay: Date;
  /** Gets the focus when the form of a new appointment closes. */
  addButton?: FocusRef;
};

/** The form that `openAppointmentForm` opens. */
export function CalendarAppointmentForm({ filters, isAgenda, booking, anchorDay, addButton }: Props) {
  const { isOpen, appointment, isDurationSet, memberId } = useValue(appointmentForm$);
  const { id } = appointment;
  const stored = useStoredAppointment(id);
  const known = useNewAppointment(filters, booking.initialValues, memberId);
  const newAppointment = useMemo(() => ({ ...known, ...appointment }), [known, appointment]);
  const { db } = useSystem();
  /** A visit is in sight only where its time was selected in the grid, and if no filter hides it. */
  const isOutOfSight = async ({ id: savedId, isMoved }: SavedAppointment) => {
    if (isMoved || (isAgenda && !id)) return true;
    const [row] = await readSearchRows(db, [{ kind: 'appointment', id: savedId, is_of_named: 0 }]);
    return row !== undefined && filtersHidingAppointment(filters, row) !== null;
  };
  return (
    <AppointmentRecordFormLayer
      isConfirmed={isOutOfSight}
      initialValues={id ? stored : newAppointment}
      isDurationSet={isDurationSet}
      anchorDay={anchorDay}
      isOpen={isOpen && (!id || stored !== undefined)}
      onOpen={() => openAppointmentForm({})}
      onClose={closeAppointmentForm}
      finalFocusRef={id ? undefined : addButton}
      onSaved={id ? undefined : booking.clearPatientPreselection}
      onPatientClear={booking.clearPatientPreselection}
    />
  );
}
