import { useEffect, useEffectEvent } from 'react';
import { useForm } from 'react-final-form';
import { fillIn, isEntered } from '#/components/forms/fieldKit/fillIn';
import { useSystem } from '#/library/data/liveQueries';
import { createLogger } from '#/library/logging/createLogger';
import { useCan } from '#/library/permissions/useCan';
import { useOrganization } from '#/library/user/organizationContext';
import { createBuildServicePriceQuery } from '#/records/services/createBuildServicePriceQuery';
import { saveServiceDuration } from '#/records/services/saveServiceDuration';
import type { AppointmentFormValues } from '../appointmentValues';
import { createTreatmentDurationController } from './createTreatmentDurationController';

const logger = createLogger('TreatmentDurationMemory');

const minutesOf = ({ duration_hours, duration_minutes }: AppointmentFormValues) =>
  (duration_hours ?? 0) * 60 + (duration_minutes ?? 0);

type Props = {
  /** The form was opened with a duration that somebody chose: no other is offered. */
  isDurationSet?: boolean;
};

/** Offers the usual duration of the chosen treatment's service, and remembers the one that is entered. */
export function TreatmentDurationMemory({ isDurationSet = false }: Props) {
  const form = useForm<AppointmentFormValues>();
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  const canAdd = useCan({ on: 'treatment_types', action: 'add' }).ok;
  const canEdit = useCan({ on: 'treatment_types', action: 'edit' }).ok;
  const canSave = useEffectEvent(() => canAdd || canEdit);
  const save = useEffectEvent((serviceId: string, minutes: number) =>
    saveServiceDuration(db, { organizationId, serviceId, minutes, canAdd, canEdit }),
  );

  useEffect(() => {
    const valuesOf = (): AppointmentFormValues => form.getState().values;
    const memory = createTreatmentDurationController({
      store: {
        getTypeIdForTreatment: async (treatmentId) => {
          const treatment = db.selectFrom('treatments').select('treatment_type_id').where('id', '=', treatmentId);
          return (await treatment.executeTakeFirst())?.treatment_type_id ?? null;
        },
        getDefaultMinutes: async (typeId) => {
          const settled = createBuildServicePriceQuery(organizationId, typeId)(db).select('default_duration_minutes');
          return (await settled.executeTakeFirst())?.default_duration_minutes ?? null;
        },
        saveDefaultMinutes: (typeId, minutes) => save(typeId, minutes),
      },
      setDuration: (minutes) =>
        fillIn(form, { duration_hours: Math.floor(minutes / 60), duration_minutes: minutes % 60 }),
      getDurationMinutes: () => minutesOf(valuesOf()),
      getTreatmentId: () => valuesOf().treatment_id || null,
      isDurationTouched: () =>
        isDurationSet ||
        // On phones, the field in which somebody has typed keeps the focus while the treatment is chosen.
        (['duration_hours', 'duration_minutes'] as const).some(
          (name) => form.getFieldState(name)?.touched === true || isEntered(form, name),
        ),
      canSave: () => canSave(),
    });
    // Such a failure doesn't keep the appointment from being saved.
    const warn = (error: unknown) => logger.warn('The duration of a service was not read or remembered', error);

    let before = form.getState();
    // This is mounted after the fields: somebody quick may have chosen the treatment already.
    const { initialValues: opened = {}, values: entered } = before;
    if (entered.treatment_id !== opened.treatment_id && minutesOf(entered) === minutesOf(opened)) {
      memory.onTreatmentChange(entered.treatment_id).catch(warn);
    }
    return form.subscribe(
      (now) => {
        const [earlier, values]: AppointmentFormValues[] = [before.values, now.values];
        const isOpened = before.initialValues !== now.initialValues;
        before = now;
        // Values that the form was initialized with, such as a colleague's change, are no choice of this user.
        if (isOpened || !earlier || !values) return;
        if (earlier.treatment_id !== values.treatment_id) memory.onTreatmentChange(values.treatment_id).catch(warn);
        if (minutesOf(earlier) !== minutesOf(values)) memory.onDurationChange().catch(warn);
      },
      { values: true, initialValues: true },
    );
  }, [form, db, organizationId, isDurationSet]);
  return null;
}
