import { useValue } from '@legendapp/state/react';
import { isolateLtr } from '@quorvelane/domain/arabic';
import Copy from 'lucide-react-native/icons/copy';
import ExternalLink from 'lucide-react-native/icons/external-link';
import { View } from 'react-native';
import { BrandedQrCode } from '#/components/BrandedQrCode';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { ResponsiveLayer } from '#/components/layers/ResponsiveLayer';
import { Text } from '#/components/Text';
import { useCopyable } from '#/components/useCopyable';
import { identity } from '#/device/identity';
import { links } from '#/device/links';
import { deriveWebsite } from '#/library/environment/deriveWebsite';
import { env$ } from '#/library/environment/environment';
import {
  downloadSectionOf,
  formatDownloadUrlForDisplay,
  resolveDownloadWebsite,
} from '#/library/environment/resolveDownloadWebsite';

type Props = { isOpen: boolean; onClose: () => void };

/** Shows computer users the address of the phone application, with a QR code. */
export default function DownloadAppLayer({ isOpen, onClose }: Props) {
  const { website } = useValue(env$);
  const address = downloadSectionOf(resolveDownloadWebsite({ origin: identity.pageOrigin, envWebsite: website })) ?? '';
  // Phones can't reach a local server.
  const isServedHere = deriveWebsite(identity.pageOrigin) === '';
  const { onPress: copy, hasJustBeenCopied } = useCopyable(address);
  return (
    <ResponsiveLayer isOpen={isOpen} onClose={onClose} title="تنزيل التطبيق" size="sm" testID="download-app">
      <View className="gap-4">
        <Text className="text-typography-600">
          يعمل كورفيلان على الهواتف والأجهزة اللوحية أيضًا، حتى دون اتصال.{' '}
          {isServedHere
            ? 'هذا خادم محلي للتجربة، لا يُفتح عنوانه إلا على هذا الجهاز.'
            : 'يُفتح العنوان بمسح الرمز بكاميرا الهاتف.'}
        </Text>
        <BrandedQrCode value={address} size={200} label="رمز تحميل التطبيق" testID="download-app-qr" />
        <Text className="text-center font-medium">{isolateLtr(formatDownloadUrlForDisplay(address))}</Text>
        <View className="flex-row gap-2">
          <Button className="flex-1" onPress={() => links.open(address)}>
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
