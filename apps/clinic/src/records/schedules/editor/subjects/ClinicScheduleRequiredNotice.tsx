import CircleAlert from 'lucide-react-native/icons/circle-alert';
import { NoticeBox } from '#/components/NoticeBox';
import { InlineAction } from '#/components/summary/InlineAction';
import { Text } from '#/components/Text';

/** `onShowClinic` is left out where the clinic's hours can't be edited here. */
export const ClinicScheduleRequiredNotice = ({ onShowClinic }: { onShowClinic?: () => void }) => (
  <NoticeBox className="mx-4 w-auto" tone="warning" icon={CircleAlert} testID="member-hours-clinic-required">
    <Text className="text-sm text-warning-800">يجب تحديد دوام العيادة وحفظه أولًا، فدوام الأعضاء يُحدَّد ضمنه.</Text>
    {onShowClinic && (
      <InlineAction onPress={onShowClinic} className="-mb-2" testID="member-hours-go-to-clinic">
        تحديد دوام العيادة
      </InlineAction>
    )}
  </NoticeBox>
);
