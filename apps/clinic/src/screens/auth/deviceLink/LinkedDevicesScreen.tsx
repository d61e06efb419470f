import { View } from 'react-native';
import { SettingsPage } from '../../../components/SettingsPage';
import { Text } from '../../../components/Text';
import { forReader } from '../../../library/user/gendered';
import { useReaderGender } from '../../../library/user/useReaderGender';
import { LINK_PANEL_COPY } from './linkPanelCopy';
import { DeviceLinkPanel } from './panel/DeviceLinkPanel';

/** Signs the user in on other devices. */
export function LinkedDevicesScreen() {
  const gender = useReaderGender();
  return (
    <SettingsPage title="الأجهزة المرتبطة" className="gap-3 px-4 py-4">
      <Text className="text-typography-600">{forReader(LINK_PANEL_COPY.pageSubtitle, gender)}</Text>
      <View className="overflow-hidden rounded-xl border border-outline-200">
        <DeviceLinkPanel />
      </View>
      <Text className="text-sm text-typography-500">{forReader(LINK_PANEL_COPY.safetyNote, gender)}</Text>
    </SettingsPage>
  );
}
