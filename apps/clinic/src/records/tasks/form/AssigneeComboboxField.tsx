import { AssignedDoctorComboboxField } from '#/records/team/AssignedDoctorComboboxField';
import type { TaskFormValues } from './taskValues';

type Props = Omit<
  Parameters<typeof AssignedDoctorComboboxField<TaskFormValues>>[0],
  'excludeDisabled' | 'includeAllRoles'
>;

/** Who is to do a task: any member of the clinic; the form holds the membership's id. */
export const AssigneeComboboxField = (props: Props) => (
  <AssignedDoctorComboboxField<TaskFormValues>
    label="المُكلّف بها"
    placeholder="ابحث عن عضو"
    {...props}
    excludeDisabled
    includeAllRoles
  />
);
