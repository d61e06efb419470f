import Info from 'lucide-react-native/icons/info';
import { NoticeBox } from '#/components/NoticeBox';
import { InlineAction } from '#/components/summary/InlineAction';
import { Text } from '#/components/Text';

type Props = {
  isMemberSubject: boolean;
  /** Reverts hours that were edited before the right was taken away: they keep the whole form from being saved. */
  onRevert?: () => void;
};

export const ReadOnlySubjectNotice = ({ isMemberSubject, onRevert }: Props) => (
  <NoticeBox className="mx-4 w-auto" tone="info" icon={Info} testID="schedule-read-only">
    <Text className="text-info-800 text-sm">
      {isMemberSubject
        ? 'ليس لديك صلاحية تعديل دوام هذا العضو. يمكنك الاطلاع عليه فقط.'
        : 'ليس لديك صلاحية تعديل دوام العيادة. يمكنك الاطلاع عليه فقط.'}
    </Text>
    {onRevert && (
      <InlineAction onPress={onRevert} className="-mb-2" testID="schedule-revert">
        التراجع عن تعديلاتي
      </InlineAction>
    )}
  </NoticeBox>
);
