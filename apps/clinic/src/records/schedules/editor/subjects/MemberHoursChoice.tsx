/*
 * Lets a radio group switch one boolean in the surrounding form between the clinic's hours and a
 * member's own. The component keeps no state: the shown option is derived from the form, and a
 * choice is written straight back to it.
 */
import { useForm } from 'react-final-form';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { RadioGroup } from '#/components/RadioGroup';
import { subjectPrefix } from '#/records/schedules/week/scheduleWeek';

type Props = { subjectIndex: number; isDisabled: boolean };

/** Whether a member works when the clinic is open, or at hours of their own. */
export function MemberHoursChoice({ subjectIndex, isDisabled }: Props) {
  const form = useForm();
  const name = `${subjectPrefix(subjectIndex)}.followsClinic`;
  // A flag that isn't set counts as following the clinic, so such a member shows the first option.
  const followsClinic = useFormValue<boolean>(name) ?? true;
  return (
    <RadioGroup
      label="دوام العضو"
      value={followsClinic ? 'follows-clinic' : 'custom'}
      options={[
        { value: 'follows-clinic', label: 'نفس دوام العيادة', isDisabled },
        { value: 'custom', label: 'أوقات معيّنة ضمن دوام العيادة', isDisabled },
      ]}
      onChange={(choice) => form.change(name, choice === 'follows-clinic')}
      className="shrink flex-row flex-wrap gap-x-4"
      testID="member-hours"
    />
  );
}
