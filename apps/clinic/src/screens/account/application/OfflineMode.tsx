import { PreferenceHeading } from '#/components/preferences/PreferenceHeading';
import { SettingsCard } from '#/components/SettingsCard';
import { UpdateState } from './UpdateState';

/** An installed application always works without a network: there is nothing to choose but when to update it. */
export const OfflineMode = () => (
  <SettingsCard>
    <PreferenceHeading title="تحديث التطبيق" />
    <UpdateState />
  </SettingsCard>
);
