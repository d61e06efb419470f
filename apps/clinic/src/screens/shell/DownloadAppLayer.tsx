/*
 * Shows the address of the download page in a layer, with one button that opens it and another
 * that copies it. Whether the layer is open is held in a shared observable and not in props, so
 * code elsewhere can open it without rendering it. Closing goes through the matching function of
 * the same module.
 */
import { useValue } from '@legendapp/state/react';
import { isolateLtr } from '@quorvelane/domain/arabic';
import Copy from 'lucide-react-native/icons/copy';
import ExternalLink from 'lucide-react-native/icons/external-link';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '../../components/Button';
import { ResponsiveLayer } from '../../components/layers/ResponsiveLayer';
import { Text } from '../../components/Text';
import { useCopyable } from '../../components/useCopyable';
import { links } from '../../device/links';
import { APP_DOWNLOAD_PAGE } from '../../library/environment/buildSettings';
import { closeDownloadApp, isDownloadAppOpen$ } from './downloadApp';

/** Says where the application for phones is found. */
export default function DownloadAppLayer() {
  // Subscribes to the observable, so the layer is rendered again when it is opened or closed.
  const isOpen = useValue(isDownloadAppOpen$);
  // The flag changes the button's label after copying, which is the only confirmation given here.
  const { onPress: copy, hasJustBeenCopied } = useCopyable(APP_DOWNLOAD_PAGE);
  return (
    <ResponsiveLayer isOpen={isOpen} onClose={closeDownloadApp} title="تنزيل التطبيق" size="sm" testID="download-app">
      <View className="gap-4">
        <Text className="text-typography-600">تعمل كورفيلان على الهواتف والأجهزة اللوحية أيضًا، حتى دون اتصال.</Text>
        <Text className="font-medium">{isolateLtr(APP_DOWNLOAD_PAGE)}</Text>
        <View className="flex-row gap-2">
          <Button className="flex-1" onPress={() => links.open(APP_DOWNLOAD_PAGE)}>
            <ButtonIcon as={ExternalLink} />
            <ButtonText>فتح الصفحة</ButtonText>
          </Button>
          <Button variant="outline" className="flex-1" onPress={copy}>
            <ButtonIcon as={Copy} />
            <ButtonText>{hasJustBeenCopied ? 'تم النسخ!' : 'نسخ العنوان'}</ButtonText>
          </Button>
        </View>
      </View>
    </ResponsiveLayer>
  );
}
