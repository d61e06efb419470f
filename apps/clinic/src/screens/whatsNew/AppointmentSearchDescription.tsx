import { Text } from '#/components/Text';
import { useIsAtLeast, useIsTouch } from '#/components/viewport';

const SEARCH =
  'ابحث في كل مواعيد العيادة ومهامها، القادمة والسابقة، باسم المريض أو الطبيب أو الكرسي أو الخدمة أو بكلمة من الملاحظات، واضغط على النتيجة لينتقل التقويم إليها.';

/** Says where to find the search on this device: the calendar has a field for it only where there is room. */
export function AppointmentSearchDescription() {
  const hasField = useIsAtLeast('xl');
  const isTouch = useIsTouch();
  const field = isTouch
    ? 'تجده في حقل «بحث» أعلى صفحة المواعيد.'
    : 'تجده في حقل «بحث» أعلى صفحة المواعيد، أو اضغط «/» على لوحة المفاتيح.';
  return (
    <Text className="text-typography-700">{`${SEARCH} ${hasField ? field : 'اضغط زرّ البحث أعلى صفحة المواعيد.'}`}</Text>
  );
}
