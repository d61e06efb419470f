import { PreferenceHeading } from '#/components/preferences/PreferenceHeading';
import { SettingsCard } from '#/components/SettingsCard';
import { UpdateState } from './UpdateState';

/** Only the update's state: an installed application always works offline, so there is nothing to switch. */
export const OfflineMode = () => (
  <SettingsCard>
    <PreferenceHeading title="تحديث التطبيق" />
    <UpdateState />
  </SettingsCard>
);
