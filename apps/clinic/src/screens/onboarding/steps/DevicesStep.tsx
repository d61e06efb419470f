/*
 * Shows up to two optional cards: one to install the application, one to sign in on another
 * device. The install offer decides whether the first card exists and whether the note speaks of
 * two things or one, so the two change together. The second card is shown in either case, and its
 * text depends on the kind of device and on whether it has a back camera. The step has no submit
 * handle, because it holds nothing to store.
 */
import { useValue } from '@legendapp/state/react';
import Download from 'lucide-react-native/icons/download';
import { type ReactNode, useEffect } from 'react';
import { View } from 'react-native';
import { AddressToReadOut } from '#/components/AddressToReadOut';
import { Button, ButtonText } from '#/components/Button';
import { useHasBackCamera } from '#/components/camera/cameraQueries';
import { useDeviceKind } from '#/components/camera/useDeviceKind';
import { DeviceLinkPanel } from '#/components/deviceLink/DeviceLinkPanel';
import { signedInHelperCopy } from '#/components/deviceLink/signedInHelperCopy';
import type { IconComponent } from '#/components/Icon';
import { IconTile } from '#/components/IconTile';
import { MonitorSmartphoneIcon } from '#/components/icons';
import { Text } from '#/components/Text';
import { env$ } from '#/library/environment/environment';
import { useInstallOffer } from '#/library/installOffer/useInstallOffer';
import type { ReaderGender } from '#/library/user/gendered';
import { parseUrl } from '#/utils/parseUrl';
import { onboardingCopy } from '../onboardingCopy';
import { StepHeading } from './StepHeading';

const hostOf = (url: string) => parseUrl(url)?.host ?? url;

/** Offers to install the application, and to sign in on another device. Nothing here has to be saved. */
export function DevicesStep({ gender = null }: { gender?: ReaderGender }) {
  const { offer, act, trackShown, isBeta } = useInstallOffer();
  const { appBaseUrl } = useValue(env$);
  const deviceKind = useDeviceKind();
  // Until a phone has answered, it has one: otherwise it would be told for a moment to take a phone.
  const hasBackCamera = useHasBackCamera() ?? deviceKind !== 'computer';
  const hasOffer = offer.kind !== 'none';
  // Depends on whether there is an offer, not on its kind, so a switch from one kind to another
  // doesn't by itself report the card as shown again.
  useEffect(() => {
    if (hasOffer) trackShown('onboarding');
  }, [hasOffer, trackShown]);
  return (
    <View className="gap-6">
      <StepHeading title={onboardingCopy(gender).devicesTitle} note={hasOffer ? 'كلاهما اختياري.' : 'اختياري.'} />
      {hasOffer && (
        <Card
          icon={Download}
          title={isBeta ? 'تثبيت التطبيق (نسخة تجريبية)' : 'تثبيت التطبيق'}
          text="يفتح أسرع، ويعمل دون اتصال، ويمسح بطاقات الهوية بالكاميرا."
        >
          <Button variant="outline" size="lg" testID="onboarding-install" onPress={() => act('onboarding')}>
            <ButtonText>تثبيت</ButtonText>
          </Button>
        </Card>
      )}
      <Card
        icon={MonitorSmartphoneIcon}
        title="تسجيل الدخول على جهاز آخر برمز QR"
        text={signedInHelperCopy(deviceKind, hasBackCamera, gender)}
      >
        <View className="rounded-md bg-background-100 px-3 py-4">
          <AddressToReadOut address={hostOf(appBaseUrl)} testID="onboarding-address" />
        </View>
        <DeviceLinkPanel menu="button" />
      </Card>
    </View>
  );
}

type CardProps = { icon: IconComponent; title: string; text: string; children: ReactNode };

/**
 * The frame that both cards share; the controls passed as children go below the icon and texts,
 * across the full width.
 */
const Card = ({ icon, title, text, children }: CardProps) => (
  <View className="gap-4 rounded-lg border border-outline-200 p-4">
    <View className="flex-row gap-3">
      <IconTile icon={icon} />
      <View className="flex-1 gap-0.5">
        <Text className="font-medium">{title}</Text>
        <Text className="text-sm text-typography-600">{text}</Text>
      </View>
    </View>
    {children}
  </View>
);
