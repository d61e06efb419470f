import Building from 'lucide-react-native/icons/building-2';
import { View } from 'react-native';
import { Icon } from '#/components/Icon';
import { NotificationDot } from '#/components/NotificationDot';
import { DoctorFace } from '#/records/team/DoctorFace';
import { mergeClasses } from '#/utils/mergeClasses';
import type { ScheduleSubjectItem } from './scheduleSubjectItem';

type Props = {
  item: ScheduleSubjectItem;
  /** The size of the picture. */
  className: string;
  dotTestID?: string;
};

/** The clinic's icon or a member's face, with a dot while there are unsaved changes. */
export const SubjectLeading = ({ item: { memberId, userId, textValue, isDirty }, className, dotTestID }: Props) => (
  <NotificationDot show={isDirty} testID={dotTestID}>
    {memberId === null ? (
      <View className={mergeClasses('items-center justify-center rounded-full bg-background-100', className)}>
        <Icon as={Building} className="size-5 text-typography-500" />
      </View>
    ) : (
      <DoctorFace userId={userId} name={textValue} className={className} />
    )}
  </NotificationDot>
);
