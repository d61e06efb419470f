import type { ComponentProps } from 'react';
import { AssignedDoctorComboboxField } from '../../team/AssignedDoctorComboboxField';

type Props = Omit<ComponentProps<typeof AssignedDoctorComboboxField>, 'excludeDisabled' | 'includeAllRoles'>;

/** Who is to do a task: any member of the clinic; the form holds the membership's id. */
export const AssigneeComboboxField = (props: Props) => (
  <AssignedDoctorComboboxField
    label="المُكلّف بها"
    placeholder="ابحث عن عضو"
    {...props}
    excludeDisabled
    includeAllRoles
  />
);
