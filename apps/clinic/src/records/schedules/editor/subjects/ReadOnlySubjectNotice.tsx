import Info from 'lucide-react-native/icons/info';
import { NoticeBox } from '../../../../components/NoticeBox';

export const ReadOnlySubjectNotice = ({ isMemberSubject }: { isMemberSubject: boolean }) => (
  <NoticeBox className="mx-4 w-auto" tone="info" icon={Info} testID="schedule-read-only">
    {isMemberSubject
      ? 'ليس لديك صلاحية تعديل دوام هذا العضو. يمكنك الاطلاع عليه فقط.'
      : 'ليس لديك صلاحية تعديل دوام العيادة. يمكنك الاطلاع عليه فقط.'}
  </NoticeBox>
);
