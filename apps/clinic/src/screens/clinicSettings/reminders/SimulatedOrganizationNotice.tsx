import TriangleAlert from 'lucide-react-native/icons/triangle-alert';
import { NoticeBox } from '#/components/NoticeBox';
import { useOrganization } from '#/library/user/organizationContext';

const KINDS: Partial<Record<string, string>> = {
  copy: 'ليست عيادة حقيقية بل نسخة مستنسخة',
  demo: 'ليست عيادة حقيقية بل عيادة عرض لدى كورفيلان',
  seed: 'ليست عيادة حقيقية بل بيانات تطوير',
};

/** Explains in clinics that aren't real, such as demonstrations, why nobody gets a message. */
export function SimulatedOrganizationNotice() {
  const { organizationSimulation: simulation } = useOrganization();
  // Reviewers of the application stores are to see the application as all others do.
  if (simulation === 'none' || simulation === 'app_review') return null;
  return (
    <NoticeBox isOutlined tone="warning" icon={TriangleAlert} testID="reminders-simulated-organization">
      {`هذه ${KINDS[simulation] ?? 'ليست عيادة حقيقية'}: لا تُرسَل منها أي رسالة، ولا حتى رسائل التذكير بالمواعيد.`}
    </NoticeBox>
  );
}
