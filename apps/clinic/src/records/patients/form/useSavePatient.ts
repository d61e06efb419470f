import type { FormApi } from 'final-form';
import { useRef } from 'react';
import { FORM_ERROR } from '../../../components/forms/fieldKit/EnhancedForm';
import { useSystem } from '../../../library/data/liveQueries';
import { useOrganizationCountry } from '../../../library/locale/useOrganizationCountry';
import { createLogger } from '../../../library/logging/createLogger';
import { useTracking } from '../../../library/tracking/useTracking';
import { useOrganization } from '../../../library/user/organizationContext';
import { type PatientFormValues, tidyValues } from './patientRecord';
import { submitPatient } from './submitPatient';

const logger = createLogger('PatientRecord');

const explain = (error: unknown, isStored: boolean) => {
  const reason = (error instanceof Error && error.message) || 'Unknown error';
  if (/\p{Script=Arabic}/u.test(reason)) return reason;
  const outcome = isStored ? 'حُفظ المريض، لكن تعذّر إكمال ما بعده' : 'تعذّر حفظ المريض. بقي ما أدخلته كما هو';
  return `${outcome}، أعد المحاولة. (${reason})`;
};

export type SavedPatient = PatientFormValues & { patientId: string };
export type OnSavePatient = (patient: SavedPatient) => unknown;

type Options = { refusal?: string; onSave?: OnSavePatient; onClose: () => void };

/** Saves what the form holds, reports it, and closes the form. */
export const useSavePatient = ({ refusal, onSave, onClose }: Options) => {
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  const defaultCountry = useOrganizationCountry();
  const { trackEvent } = useTracking();
  /** What an earlier press has already stored, though `onSave` failed after it. */
  const stored = useRef<{ form: FormApi; values: SavedPatient }>(undefined);

  const save = async (values: PatientFormValues, opened: PatientFormValues) => {
    const labelIds = values.label_ids ?? [];
    const initialLabelIds = opened.label_ids ?? [];
    const isNew = !opened.id;
    const { patientId, phoneCount } = await submitPatient(db, {
      values,
      isNew,
      existingId: opened.id ?? undefined,
      organizationId,
      initialLabelIds,
      defaultCountry,
      initialValues: opened,
    });
    if (isNew) trackEvent('patient:created', { patientId, phoneCount });
    else {
      for (const labelId of initialLabelIds) {
        if (!labelIds.includes(labelId)) trackEvent('patient:label_removed', { patientId, labelId });
      }
      for (const labelId of labelIds) {
        if (!initialLabelIds.includes(labelId)) trackEvent('patient:label_assigned', { patientId, labelId });
      }
      trackEvent('patient:updated', { patientId, phoneCount });
    }
    return { ...values, id: patientId, patientId };
  };

  return async (typed: PatientFormValues, form: FormApi) => {
    if (refusal !== undefined) return { [FORM_ERROR]: refusal };
    const earlier = stored.current?.form === form ? stored.current.values : undefined;
    const opened = earlier ?? tidyValues(form.getState().initialValues as PatientFormValues);
    let isStored = false;
    try {
      const values = await save(tidyValues(typed), opened);
      stored.current = { form, values };
      isStored = true;
      await onSave?.(values);
    } catch (error) {
      logger.error(isStored ? 'What follows a saved patient failed' : 'The patient was not saved', error);
      return { [FORM_ERROR]: explain(error, isStored) };
    }
    onClose();
    return undefined;
  };
};
