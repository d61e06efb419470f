/*
 * Stands between the editor's model and its visible content. It shows a waiting state while the
 * model loads, then passes on the form's current hours together with what was derived by comparing
 * them with the stored ones.
 */
import { View } from 'react-native';
import { FirstSyncState } from '#/components/lists/FirstSyncState';
import { Spinner } from '#/components/Spinner';
import { useSystemStatus } from '#/library/data/liveQueries';
import { hasAnyHours } from '../week/scheduleWeek';
import { dirtySubjectIndexes } from '../week/subjectIndexes';
import { FormContent, type SubjectChoice } from './FormContent';
import { useFreshHours } from './model/useFreshHours';
import type { useScheduleEditorModel } from './model/useScheduleEditorModel';

type Model = Pick<ReturnType<typeof useScheduleEditorModel>, 'storedValues' | 'initialValues' | 'isLoading'>;

/** The editor's content. The form around it holds the hours of all subjects, of which one is shown at a time. */
export function FormBody({ storedValues, initialValues, isLoading, ...choice }: Model & SubjectChoice) {
  const { subjects, changedMeanwhile, takeStored } = useFreshHours({ initialValues, isLoading });
  const { isFirstSyncCompleted } = useSystemStatus();
  if (isLoading) {
    return (
      <View className="min-h-60 flex-1 items-center justify-center p-6">
        {isFirstSyncCompleted ? <Spinner size="large" /> : <FirstSyncState name="جدول العمل" />}
      </View>
    );
  }
  // Changed positions are turned into member ids, as the list of people may be ordered
  // differently. The clinic's id is null, which flatMap keeps as an entry. Whether the clinic has
  // hours is judged by the stored values, so hours typed but not yet saved do not count.
  return (
    <FormContent
      {...choice}
      edited={subjects}
      dirtyMemberIds={dirtySubjectIndexes(storedValues, { subjects: [...subjects] }).flatMap(
        (index) => subjects[index]?.memberId ?? null,
      )}
      changedMeanwhile={changedMeanwhile}
      onTakeStored={takeStored}
      isClinicScheduleSet={hasAnyHours(storedValues.subjects.find(({ memberId }) => memberId === null))}
    />
  );
}
