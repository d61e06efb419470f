/*
 * Shows one row of a patient's appointments as a calendar block. `toSpan` reshapes the flat row
 * into the nested item that the block draws, and the component puts the block into a status menu
 * where the status can be changed. The original row, not the reshaped one, goes back to `onOpen`.
 */
import type { Ability } from '@quorvelane/domain/permissions';
import { differenceInCalendarDays } from 'date-fns';
import { memo, useMemo } from 'react';
import type { DayTime } from '#/components/calendar/dayTime';
import type { ContextTriggerProps } from '#/components/layers/ResponsiveMenu';
import { readTreatmentToothIds } from '#/records/treatments/useTreatmentToothIds';
import { getFullName } from '#/utils/getFullName';
import type { AppointmentStatus } from '../appointmentStatus';
import { blockTextsOf } from '../block/blockTexts';
import { type AppointmentItemSpan, calendarItemKey, isCancelled } from '../block/calendarItem';
import { RawBlockBase } from '../block/RawBlockBase';
import { AppointmentStatusContextMenu } from '../status/AppointmentStatusContextMenu';
import type { PatientAppointmentListRow } from './patientAppointmentList';

/**
 * Hours and minutes are in the device's time zone. `day` is an offset from the day of the start,
 * not a date.
 */
const clockOf = (moment: Date, day: number): DayTime => ({
  day,
  hours: moment.getHours(),
  minutes: moment.getMinutes(),
});

/**
 * The end's day counts calendar days, not spans of 24 hours: an appointment from 23:30 to 00:15
 * starts on day 0 and ends on day 1, though it lasts 45 minutes.
 */
const toSpan = (row: PatientAppointmentListRow): AppointmentItemSpan => {
  const start = new Date(row.starts_at ?? 0);
  // Without an end, the appointment ends when it starts, so the clock times stay valid numbers.
  const end = new Date(row.ends_at ?? start);
  const { id, starts_at, ends_at, notes, status, canceled_at, assigned_doctor_user_id, chair_hex_color } = row;
  return {
    id,
    start: clockOf(start, 0),
    end: clockOf(end, differenceInCalendarDays(end, start)),
    meta: {
      id,
      starts_at,
      ends_at,
      notes,
      status,
      canceled_at,
      assigned_doctor_user_id,
      assigned_doctor_name: getFullName({
        first_name: row.assigned_doctor_first_name,
        last_name: row.assigned_doctor_last_name,
      }),
      color: chair_hex_color,
      treatment: { id: row.treatment_id, tooth_ids: readTreatmentToothIds(row.tooth_ids) },
      // Not `textValue`: its words for a treatment without a name would also stand for one that the viewer may not see.
      treatment_type: { id: row.treatment_type_id, name: row.treatment_type_name },
    },
  };
};

type Props = {
  appointment: PatientAppointmentListRow;
  /** Opens it in its form. */
  onOpen?: (appointment: PatientAppointmentListRow) => void;
  /** Whether its status can be changed from here. */
  hasMenu: boolean;
  /**
   * Only handed on to the menu; it has no say in whether the menu is there.
   */
  cancelOrRestoreAbility: Ability;
  /** The viewer's membership, for the history of status changes. */
  changedByMemberId: string | null;
  className?: string;
};

/** One of a patient's appointments. A press opens it, a long press opens the menu of its status. */
export const PatientAppointmentItem = memo(
  ({ appointment, onOpen, hasMenu, cancelOrRestoreAbility, changedByMemberId, className }: Props) => {
    // Rows must be replaced, not mutated: this and the `memo` around the component compare the
    // object itself, and a change inside the same object would not be drawn.
    const span = useMemo(() => toSpan(appointment), [appointment]);
    // Called by the menu with its trigger props, or without any where there is no menu. They are
    // spread first, so the props below win over any of the same name.
    const block = (menu?: ContextTriggerProps) => (
      <RawBlockBase
        {...menu}
        span={span}
        onPress={onOpen && (() => onOpen(appointment))}
        className={className}
        testID={`appointment-block-${calendarItemKey(span.meta)}`}
      />
    );
    // A cancelled appointment has no status menu even if `hasMenu` is true, but a press still
    // opens it.
    if (!hasMenu || isCancelled(appointment)) return block();
    const { id, status, starts_at, ends_at, patient_profile_id, treatment_id } = appointment;
    return (
      <AppointmentStatusContextMenu
        about={span.meta && blockTextsOf(span.meta).name}
        appointmentId={id}
        currentStatus={(status ?? 'scheduled') as AppointmentStatus}
        appointment={{ starts_at: starts_at ?? '', ends_at: ends_at ?? '' }}
        treatmentPatientProfileId={patient_profile_id}
        treatmentId={treatment_id}
        treatmentAssigneeMemberId={appointment.treatment_assigned_organization_member_id}
        changedByMemberId={changedByMemberId}
        cancelOrRestoreAbility={cancelOrRestoreAbility}
        trigger={block}
      />
    );
  },
);
