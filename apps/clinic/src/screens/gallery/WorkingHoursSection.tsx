/*
 * Shows the schedule editor for two subjects inside one form: the first can be edited, the second
 * is read-only. Each subject has its own reconciler and normalizer, tied to it by its index in the
 * form's subjects. The history buttons and the mode toggle work on local state and do not touch
 * the form's values.
 */
import { useMemo, useState } from 'react';
import { View } from 'react-native';
import { EnhancedForm } from '#/components/forms/fieldKit/EnhancedForm';
import { DayStatusReconciler } from '#/records/schedules/editor/list/DayStatusReconciler';
import { type EditorMode, EditorModeToggle } from '#/records/schedules/editor/list/EditorModeToggle';
import { ScheduleBlurNormalizer } from '#/records/schedules/editor/list/ScheduleBlurNormalizer';
import { ScheduleHistoryButtons } from '#/records/schedules/editor/list/ScheduleHistoryButtons';
import { ScheduleListEditor } from '#/records/schedules/editor/list/ScheduleListEditor';
import { presetScheduleFormValues, type SchedulesFormValues } from '#/records/schedules/week/scheduleWeek';

/**
 * Builds the two subjects, one with a null member id and one with "samer". The spread is shallow,
 * so both start out with the same nested week values.
 */
const madeUpHours = (): SchedulesFormValues => {
  const shifts = [
    { start: '09:00', end: '14:00' },
    { start: '16:00', end: '20:00' },
  ];
  const week = presetScheduleFormValues({ workingDays: ['saturday', 'sunday', 'tuesday', 'wednesday'], shifts });
  return { subjects: [null, 'samer'].map((memberId) => ({ memberId, ...week })) };
};

export function WorkingHoursSection() {
  // Keeps one object for the life of the component, so a change of mode or step does not hand the
  // form new initial values.
  const initialValues = useMemo(madeUpHours, []);
  const [mode, setMode] = useState<EditorMode>('list');
  // Starts in the middle of 0 to 2, so both buttons are enabled at first. One undo gives 0, which
  // disables undo; one redo gives 2, which disables redo.
  const [step, setStep] = useState(1);
  const history = {
    canUndo: step > 0,
    canRedo: step < 2,
    undo: () => setStep(step - 1),
    redo: () => setStep(step + 1),
  };
  return (
    <EnhancedForm initialValues={initialValues} onSubmit={() => undefined}>
      <View className="flex-row gap-2">
        <ScheduleHistoryButtons history={history} />
        <EditorModeToggle mode={mode} onChange={setMode} />
      </View>
      <View className="flex-row flex-wrap items-start gap-6">
        {[0, 1].map((index) => (
          <View key={index} className="w-full max-w-[700px]">
            <DayStatusReconciler subjectIndex={index} />
            <ScheduleBlurNormalizer subjectIndex={index} />
            <ScheduleListEditor subjectIndex={index} canEdit={index === 0} />
          </View>
        ))}
      </View>
    </EnhancedForm>
  );
}
