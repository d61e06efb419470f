import TriangleAlert from 'lucide-react-native/icons/triangle-alert';
import { NoticeBox } from '#/components/NoticeBox';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { InlineAction } from '#/components/summary/InlineAction';

type Props = {
  /** Whose hours they are. */
  label: string;
  /** Whether these hours are shown now. */
  isShown: boolean;
  onShow: () => void;
  onTake: () => void;
};

/**
 * Warns that a colleague has saved hours that are being edited here. They must be shown before they can be replaced.
 */
export const HoursChangedNotice = ({ label, isShown, onShow, onTake }: Props) => (
  <NoticeBox
    className="mx-4 w-auto"
    role="alert"
    tone="warning"
    icon={TriangleAlert}
    testID="schedule-changed-meanwhile"
  >
    <SensitiveText className="text-sm text-warning-800">
      {`حُفظ دوام آخر لـ«${label}» أثناء تعديلك. إن حفظت الآن حلّ دوامك محلّه.`}
    </SensitiveText>
    {isShown ? (
      <InlineAction onPress={onTake} className="-mb-2" testID="schedule-take-stored">
        استخدام الدوام المحفوظ
      </InlineAction>
    ) : (
      <InlineAction onPress={onShow} className="-mb-2" testID="schedule-show-changed">
        عرض هذا الدوام
      </InlineAction>
    )}
  </NoticeBox>
);
