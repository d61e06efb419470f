/*
 * Keeps the form's chair in step with its doctor and renders nothing. When the doctor or user
 * changes, an effect recalls the chair remembered for that doctor, looks it up among the
 * organization's chairs and writes it into the form. A ref holds what was filled in last, which
 * tells an automatic chair from a chosen one.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { useEffect, useEffectEvent, useRef } from 'react';
import { useForm } from 'react-final-form';
import { fillIn } from '#/components/forms/fieldKit/fillIn';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { useSystem } from '#/library/data/liveQueries';
import { createLogger } from '#/library/logging/createLogger';
import { useOrganization } from '#/library/user/organizationContext';
import { useUser } from '#/library/user/userContext';
import { createBuildChairsListQuery } from '#/records/schedules/chairs/createBuildChairsListQuery';
import type { AppointmentFormValues } from '../appointmentValues';
import { createAppointmentFormStorage, recallChairForDoctor } from './chairMemory';

const logger = createLogger('AutoAssignChair');

const CHAIR = 'assigned_chair_id';

/** The chair that the doctor had last, if the clinic still has it. */
const readLastChair = async (
  db: Kysely<ClinicDatabase>,
  { userId, organizationId, doctorId }: { userId: string; organizationId: string; doctorId: string },
) => {
  const chairId = await recallChairForDoctor(createAppointmentFormStorage(userId), doctorId);
  if (!chairId) return null;
  // A remembered chair may no longer be in the list; then no row comes back and the result is
  // null.
  const chair = createBuildChairsListQuery(organizationId)(db).where('id', '=', chairId);
  return (await chair.executeTakeFirst())?.id ?? null;
};

/** Fills in the chair that goes with the doctor, until somebody chooses one. */
export function AutoAssignChair() {
  const form = useForm<AppointmentFormValues>();
  const { db } = useSystem();
  const { userId } = useUser();
  const { organizationId } = useOrganization();
  const doctorId = useFormValue<string>('assigned_organization_member_id') || null;
  const filled = useRef<string | null>(null);

  // As an effect event it reads the current form, db and organization without making the effect
  // run again when they change.
  const follow = useEffectEvent(async (isStale: () => boolean) => {
    const chairOf = (): string | null => form.getState().values[CHAIR] || null;
    const fill = (chairId: string | null) => {
      filled.current = chairId;
      fillIn(form, { [CHAIR]: chairId });
    };
    const chairId = chairOf();
    // A chair other than the one filled in here was chosen by somebody and stays. An empty field
    // goes on.
    if (chairId && chairId !== filled.current) return;
    if (!doctorId) {
      if (filled.current) fill(null);
      return;
    }
    try {
      const last = await readLastChair(db, { userId, organizationId, doctorId });
      // The form may have changed during the read, so another doctor, an unmount or a newly picked
      // chair discards the result. A null still counts: it clears the chair filled in for the
      // previous doctor.
      if (!isStale() && chairOf() === chairId && last !== filled.current) fill(last);
    } catch (error) {
      logger.warn('The chair of the last appointment could not be read', error);
    }
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: only another doctor brings another chair
  useEffect(() => {
    let isOver = false;
    // Passed as a function, so that the flag is read after the wait and not when the run starts.
    void follow(() => isOver);
    return () => {
      isOver = true;
    };
  }, [doctorId, userId]);
  return null;
}
