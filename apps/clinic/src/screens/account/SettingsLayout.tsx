import { Stack, useNavigation } from 'expo-router';
import { HeaderCloseContext } from '../../components/HeaderCloseContext';
import { RawModalLayer } from '../../components/layers/RawModalLayer';
import { useHotkey } from '../../library/hotkeys/useHotkeys';
import { useSettingsAsModal } from './useSettingsAsModal';

const pages = <Stack screenOptions={{ headerShown: false, animation: 'none' }} />;

/** All pages of the settings: a panel over the clinic where there is room for one. */
export function SettingsLayout() {
  const navigation = useNavigation();
  // Who opened the settings by their address has nothing beneath them.
  const isModal = useSettingsAsModal() && navigation.canGoBack();
  useHotkey('Escape', navigation.goBack, { enabled: isModal });
  if (!isModal) return pages;
  return (
    <RawModalLayer
      title="الإعدادات"
      size="lg"
      onClose={navigation.goBack}
      className="h-[85%] max-h-[800px] max-w-[1024px] p-0"
    >
      <HeaderCloseContext value={{ href: '/', canClose: true, onClose: navigation.goBack }}>{pages}</HeaderCloseContext>
    </RawModalLayer>
  );
}
