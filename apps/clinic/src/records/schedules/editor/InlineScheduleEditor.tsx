import { type Ref, useImperativeHandle } from 'react';
import { useForm } from 'react-final-form';
import { View } from 'react-native';
import { EnhancedForm } from '#/components/forms/fieldKit/EnhancedForm';
import { FormError } from '#/components/forms/fieldKit/FormLayer';
import { Spinner } from '#/components/Spinner';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { useUser } from '#/library/user/userContext';
import type { ClinicPreset } from '../week/scheduleWeek';
import { useIsMemberSchedulesEnabled } from '../week/useIsMemberSchedulesEnabled';
import { useScheduleSubjects } from '../week/useScheduleSubjects';
import { FormBody } from './FormBody';
import { useScheduleEditorModel } from './model/useScheduleEditorModel';

type Handle = { submit: () => unknown };

type Props = {
  /** The clinic whose hours are edited. While another one is selected, nothing is shown or saved. */
  organizationId: string;
  /** The clinic, or the viewer as its member. */
  subject: 'clinic' | 'member';
  /** Called after a successful save. */
  onSaved?: () => void;
  /** Lets the page around the editor save the hours. Null until the stored ones are known. */
  handleRef: Ref<Handle>;
  /** Hours that are proposed to a clinic that has none. */
  clinicPreset?: ClinicPreset;
};

const FormHandle = ({ handleRef }: Pick<Props, 'handleRef'>) => {
  const form = useForm();
  useImperativeHandle(handleRef, () => ({ submit: () => form.submit() }), [form]);
  return null;
};

/** The hours of the clinic, or of the viewer, as a part of a page. */
export function InlineScheduleEditor({ organizationId, ...props }: Props) {
  const selected = useNullableOrganization();
  return selected.organizationId === organizationId ? <Editor key={organizationId} {...props} /> : <Spinner />;
}

function Editor({ subject, onSaved, handleRef, clinicPreset }: Omit<Props, 'organizationId'>) {
  const { userId } = useUser();
  const everybody = useScheduleSubjects();
  const viewer = everybody.find((info) => info.userId === userId);
  const hasMemberHours = useIsMemberSchedulesEnabled();
  const isOfClinic = subject === 'clinic';
  const subjects = isOfClinic
    ? everybody.slice(0, 1)
    : // The clinic's hours are needed, too: a member's can be copied from them.
      everybody
        .filter((info) => info.memberId === null || info === viewer)
        .map((info) => (info === viewer ? info : { ...info, canEdit: false }));
  const { formConfig, ...model } = useScheduleEditorModel(subjects, { onSaved, clinicPreset });
  if (!isOfClinic && !viewer) return hasMemberHours ? <Spinner /> : null;
  return (
    <EnhancedForm {...formConfig}>
      {!model.isLoading && <FormHandle handleRef={handleRef} />}
      <View testID={`inline-schedule-${subject}`} className="gap-2">
        <FormBody {...model} subjects={subjects} activeMemberId={isOfClinic ? null : (viewer?.memberId ?? null)} />
        <FormError />
      </View>
    </EnhancedForm>
  );
}
