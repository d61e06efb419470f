import TriangleAlert from 'lucide-react-native/icons/triangle-alert';
import { NoticeBox } from '#/components/NoticeBox';
import { useOrganization } from '#/library/user/organizationContext';

const KINDS: Partial<Record<string, string>> = {
  copy: 'ليست عيادة حقيقية بل نسخة مستنسخة',
  demo: 'ليست عيادة حقيقية بل عيادة عرض لدى كورفيلان',
  seed: 'ليست عيادة حقيقية بل بيانات تطوير',
};

/** Tells who tries things out in a clinic that is not real why nobody gets a message. */
export function SimulatedOrganizationNotice() {
  const { organizationSimulation: simulation } = useOrganization();
  // Who reviews the application for a store is to see it as it is for everybody.
  if (simulation === 'none' || simulation === 'app_review') return null;
  return (
    <NoticeBox isOutlined tone="warning" icon={TriangleAlert} testID="reminders-simulated-organization">
      {`هذه ${KINDS[simulation] ?? 'ليست عيادة حقيقية'}: لا تُرسَل منها أي رسالة، ولا حتى رسائل التذكير بالمواعيد.`}
    </NoticeBox>
  );
}
