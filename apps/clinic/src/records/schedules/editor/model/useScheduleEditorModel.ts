import { setIn } from 'final-form';
import { FORM_ERROR, type FormOptions, type FormValues } from '#/components/forms/fieldKit/EnhancedForm';
import { useSystem } from '#/library/data/liveQueries';
import { useLocale } from '#/library/locale/LocaleProvider';
import { createLogger } from '#/library/logging/createLogger';
import { useTracking } from '#/library/tracking/useTracking';
import { useOrganization } from '#/library/user/organizationContext';
import { scheduleSavedProperties } from '#/records/schedules/week/scheduleSavedProperties';
import type { ClinicPreset, SchedulesFormValues } from '#/records/schedules/week/scheduleWeek';
import { dirtySubjectIndexes, emptyCustomMemberIndexes } from '#/records/schedules/week/subjectIndexes';
import { submitSchedules } from '#/records/schedules/week/submitSchedules';
import type { ScheduleSubjectInfo } from '#/records/schedules/week/useScheduleSubjects';
import { validateSchedulesForm } from '#/records/schedules/week/validateSchedules';
import { useStoredSchedules } from './useStoredSchedules';

/** The hours before and after they were saved. */
export type SavedSchedules = Record<'stored' | 'values', SchedulesFormValues>;

type Options = {
  /** Called after a successful save. */
  onSaved?: (change: SavedSchedules) => void;
  /** Hours that are proposed to a clinic that has none. */
  clinicPreset?: ClinicPreset;
};

const logger = createLogger('OrganizationScheduleForm');

const UNKNOWN: SchedulesFormValues = { subjects: [] };

/** Nests the errors like the values, since each field looks for its error at its own path. */
const validate = (values: FormValues) =>
  Object.entries(validateSchedulesForm(values as SchedulesFormValues)).reduce(
    (errors, [path, error]) => setIn(errors, path, error) as object,
    {},
  );

/**
 * The model of a form for the hours of these subjects. It belongs to the selected clinic: key the component that calls
 * it by that clinic.
 *
 *     const { formConfig, ...model } = useScheduleEditorModel(useScheduleSubjects(), { onSaved: close });
 *     <FormLayer wrapperProps={formConfig}>…
 */
export const useScheduleEditorModel = (
  subjects: readonly ScheduleSubjectInfo[],
  { onSaved, clinicPreset }: Options = {},
) => {
  const { organizationId } = useOrganization();
  const { db } = useSystem();
  const { trackEvent } = useTracking();
  const { listFormatterOf } = useLocale();
  const schedules = useStoredSchedules(subjects, clinicPreset);
  const { storedValues, initialValues } = schedules ?? { storedValues: UNKNOWN, initialValues: UNKNOWN };

  const save = async (values: SchedulesFormValues) => {
    if (!schedules) return 'لم تُقرأ ساعات الدوام بعد. يمكن الحفظ بعد لحظة.';
    const changed = dirtySubjectIndexes(storedValues, values);
    const infoOf = (index: number) => subjects.find(({ memberId }) => memberId === values.subjects[index]?.memberId);
    const namesOf = (indexes: number[]) =>
      listFormatterOf('conjunction').format(indexes.map((index) => infoOf(index)?.label ?? ''));

    const forbidden = changed.filter((index) => !infoOf(index)?.canEdit);
    if (forbidden.length > 0) {
      return `لا تملك صلاحية تعديل دوام ${namesOf(forbidden)}. تراجع عن هذه التغييرات ثم احفظ.`;
    }
    const empty = emptyCustomMemberIndexes(values);
    if (empty.length > 0) {
      return `لم تُحدَّد أي فترة دوام لـ${namesOf(empty)}. أضِف فترة واحدة على الأقل، أو اختر «نفس دوام العيادة».`;
    }
    try {
      await submitSchedules(db, { organizationId, stored: storedValues, values });
      for (const index of changed) {
        const subject = values.subjects[index];
        if (subject) trackEvent('schedule:saved', scheduleSavedProperties(subject));
      }
      onSaved?.({ stored: storedValues, values });
      return undefined;
    } catch (error) {
      logger.error('Failed to save work schedules', error);
      return 'تعذّر حفظ جدول العمل. حاول مرة أخرى.';
    }
  };

  const formConfig: FormOptions = {
    initialValues,
    // What is stored meanwhile comes into an open form through `useFreshHours` alone.
    initialValuesEqual: () => true,
    validate,
    onSubmit: async (values) => {
      const refusal = await save(values as SchedulesFormValues);
      return refusal && { [FORM_ERROR]: refusal };
    },
  };

  return {
    storedValues,
    initialValues,
    /** While it is true there is nothing to show, and nothing is saved: an unknown week is no empty one. */
    isLoading: !schedules,
    formConfig,
  };
};
