import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { RightsNote } from '#/components/permissions/RightsNote';
import { useReadsOnlyOwn } from '#/records/team/OnlyOwnNote';

/** Colleagues' visits may not be on this device: no warning doesn't mean then that the chair is free. */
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
