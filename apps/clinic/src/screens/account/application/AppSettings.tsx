import SlidersHorizontal from 'lucide-react-native/icons/sliders-horizontal';
import { SettingsPage } from '#/components/SettingsPage';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { ClinicPreferences } from './ClinicPreferences';
import { OfflineMode } from './OfflineMode';
import { WhatsAppMethodChoice } from './WhatsAppMethodChoice';

/** Offline mode, updates and WhatsApp on this device, and the clinic's formats for numbers, amounts and times. */
export const AppSettings = () => (
  <SettingsPage
    title="إعدادات التطبيق"
    banner={{ icon: SlidersHorizontal, text: 'عمل التطبيق وعرض الأرقام والمبالغ والأوقات' }}
    className="gap-3 px-4 pb-10"
  >
    <OfflineMode />
    <WhatsAppMethodChoice />
    {useNullableOrganization().organizationId && <ClinicPreferences />}
  </SettingsPage>
);
