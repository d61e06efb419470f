/*
 * Saves what was entered into the appointment form, after the form has closed. The submit handler
 * checks the rights, closes the form and hands the values to `store`, which writes them; then it
 * either offers a way back after a failure, or remembers the chair, confirms in a toast and calls
 * `onSaved`. The values with which the form was opened travel along, because they tell a new
 * appointment from a changed one and show which entries differ and whether the start has moved.
 */
import { router } from 'expo-router';
import type { FormApi } from 'final-form';
import { useEffect, useRef } from 'react';
import { FORM_ERROR, type FormValues } from '#/components/forms/fieldKit/EnhancedForm';
import { useProtectedUiCopy } from '#/components/permissions/protectedUiCopy';
import { showToast } from '#/components/toast';
import { showAlert } from '#/device/alert';
import { useSystem } from '#/library/data/liveQueries';
import { explainFailure } from '#/library/explainFailure';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useUser } from '#/library/user/userContext';
import { readNumberedName } from '#/records/patients/namesakes/readNumberedName';
import { isCalendarInFront$, revealAppointment } from '#/records/treatments/workspace/calendarWorkspace';
import { isSameContent } from '#/utils/isSameContent';
import { startText } from '../suggestions/startText';
import { submitAppointment } from '../writes/submitAppointment';
import {
  type AppointmentFormValues,
  appointmentChanges,
  formValuesToAppointment,
  startPartsToISO,
} from './appointmentValues';
import { createAppointmentFormStorage, rememberChairForDoctor } from './assign/chairMemory';
import { logger } from './logger';
import type { AppointmentFormRights } from './useAppointmentFormRights';

export type SavedAppointment = {
  id: string;
  /** Whether it begins at another time than the one with which the form was opened. */
  isMoved: boolean;
};

type Options = {
  rights: AppointmentFormRights;
  onClose: () => void;
  /** Opens the form again with what was entered into it. */
  onRestore: (entered: AppointmentFormValues) => void;
  /**
   * Called once the write has succeeded, without waiting for the toast or for the chair to be
   * remembered.
   */
  onSaved?: () => void;
  /** Whether a new appointment is confirmed in words; a function decides for changed ones, too. */
  isConfirmed: boolean | ((saved: SavedAppointment) => Promise<boolean>);
};

const showInCalendar = (appointmentId: string, startsAt: Date) => {
  revealAppointment(appointmentId, startsAt);
  // Its address has the calendar's filters, which would be lost.
  if (!isCalendarInFront$.peek()) router.navigate('/appointments');
};

const entriesOf = (opened: AppointmentFormValues, values: AppointmentFormValues): AppointmentFormValues =>
  Object.fromEntries(
    Object.entries(values).filter(([name, value]) => !isSameContent(value, opened[name as keyof typeof opened])),
  );

/**
 * Saves optimistically: the form closes at once, so that nobody waits while a patient is on the phone. A failure is
 * reported, and the form can be opened again with what was entered.
 */
export const useSaveAppointment = ({ rights, onClose, onRestore, onSaved, isConfirmed }: Options) => {
  const { db } = useSystem();
  const { userId } = useUser();
  const copy = useProtectedUiCopy();
  const locale = useLocale();
  // Holds the form instance rather than a flag, so that another instance can be submitted while
  // this hook stays mounted.
  const submitted = useRef<FormApi<FormValues>>(undefined);
  const isGone = useRef(false);
  // The flag is reset on mount because React's strict mode runs the cleanup once and then the
  // effect again; without the reset it would stay true.
  useEffect(() => {
    isGone.current = false;
    return () => {
      isGone.current = true;
    };
  }, []);

  const confirm = async (id: string, values: AppointmentFormValues, opened: AppointmentFormValues) => {
    const startsAt = startPartsToISO(values.starts_at_date, values.starts_at_time);
    if (!startsAt) return;
    const isMoved = startsAt !== startPartsToISO(opened.starts_at_date, opened.starts_at_time);
    const isTold = typeof isConfirmed === 'function' ? await isConfirmed({ id, isMoved }) : isConfirmed && !opened.id;
    // A moved appointment is confirmed whatever `isConfirmed` says. Opened at 10:00 and saved at
    // 11:00 with `isConfirmed` false, `isTold` is false, but the toast still appears; if only the
    // notes changed, it doesn't.
    if (!isTold && !(opened.id && isMoved)) return;
    const start = Date.parse(startsAt);
    const when = startText(locale, { start, mode: 'datetimes' });
    const changed = isMoved ? `نُقل الموعد إلى ${when}` : `حُفظ الموعد: ${when}`;
    // A function, so that the name is read only for a new appointment; the texts for a changed one
    // do without it.
    const patient = () => readNumberedName(db, values.patient_profile_id ?? '', locale.numberFormatter);
    showToast({
      id: 'appointment-booked',
      // Names the patient, so that a wrong one is noticed.
      text: opened.id ? changed : `حُجز الموعد: ${await patient()}، ${when}`,
      tone: 'success',
      action: { label: 'إظهار', onPress: () => showInCalendar(id, new Date(start)) },
    });
  };

  const store = async (values: AppointmentFormValues, opened: AppointmentFormValues): Promise<void> => {
    let id: string;
    try {
      const { appointmentId } = await submitAppointment(db, {
        appointmentValues: opened.id ? appointmentChanges(opened, values) : formValuesToAppointment(values),
        existingId: opened.id,
        changedByMemberId: rights.viewerMemberId,
      });
      id = appointmentId;
    } catch (error) {
      logger.error('An appointment was not saved', error);
      // Once the component is unmounted, its form can't be opened again through `onRestore`, so
      // the same values are stored once more instead. Otherwise only the entries that differ from
      // the opened values go back into the form.
      const again = isGone.current
        ? { text: 'إعادة المحاولة', onPress: () => void store(values, opened) }
        : { text: 'العودة إلى ما أدخلته', onPress: () => onRestore(entriesOf(opened, values)) };
      showAlert('لم يُحفظ الموعد', explainFailure(error, 'تعذّر حفظ الموعد'), [
        { text: 'إغلاق', style: 'cancel' },
        again,
      ]);
      return;
    }
    const { assigned_organization_member_id: doctorId, assigned_chair_id: chairId } = values;
    // Neither this nor the confirmation is awaited, and their failures are only logged: the
    // appointment is stored by now, and an alert would suggest that it isn't.
    rememberChairForDoctor(createAppointmentFormStorage(userId), doctorId, chairId).catch((error) =>
      logger.warn('The chair of an appointment was not remembered', error),
    );
    confirm(id, values, opened).catch((error) => logger.warn('An appointment was not confirmed', error));
    onSaved?.();
  };

  return (entered: FormValues, form: FormApi<FormValues>) => {
    // A second Enter can reach the form while it is closing.
    if (submitted.current === form) return undefined;
    const decision = rights.decide(entered.assigned_organization_member_id);
    // Returned as a form error while the form is still open. `submitted` isn't set yet, so the
    // user can choose another doctor and submit again.
    if (decision.kind === 'denied') {
      const { title, subtitle } = copy.nonIdealState(decision.reasons, 'button');
      return { [FORM_ERROR]: subtitle || title };
    }
    submitted.current = form;
    // Taken now, since `initialValues` can change later when the open form follows a colleague's
    // change.
    const opened = form.getState().initialValues as AppointmentFormValues;
    onClose();
    // Not awaited, so the submission ends at once. The member from the decision replaces the one
    // that was entered.
    void store({ ...entered, assigned_organization_member_id: decision.assignedMemberId }, opened);
    return undefined;
  };
};
