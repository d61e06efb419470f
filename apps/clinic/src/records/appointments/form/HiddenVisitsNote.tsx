import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { RightsNote } from '#/components/permissions/RightsNote';
import { useReadsOnlyOwn } from '#/records/team/OnlyOwnNote';

/** For members who may read only their own appointments: a chair without a conflict warning may still be taken. */
export function HiddenVisitsNote() {
  const readsOnlyOwn = useReadsOnlyOwn('appointments');
  const hasChair = Boolean(useFormValue('assigned_chair_id'));
  if (!readsOnlyOwn || !hasChair) return null;
  return (
    <RightsNote
      text="لا تظهر لك مواعيد الزملاء، وقد يكون الكرسي محجوزًا لأحدهم."
      className="px-0 pb-0"
      testID="hidden-visits"
    />
  );
}
