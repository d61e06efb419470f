/*
 * Shows a person who is present where to get the application, as a QR code or as an address
 * depending on `device`. The instructions are put together from parts that follow two genders: the
 * inviter's for the request, and the invited person's for what is asked of them.
 */
import { View } from 'react-native';
import { AddressToReadOut } from '#/components/AddressToReadOut';
import { BrandedQrCode } from '#/components/BrandedQrCode';
import { Button, ButtonText } from '#/components/Button';
import { Text } from '#/components/Text';
import { forReader, type ReaderGender } from '#/library/user/gendered';
import { DeviceTabs } from './DeviceTabs';
import { INVITER_COPY } from './inviterCopy';
import type { HandoffDevice } from './resolveHandoffUrls';
import { useHandoffUrls } from './useHandoffUrls';
import type { Invitee } from './useInvitee';

type Props = {
  invitee: Invitee;
  /**
   * Owned by the caller, so the choice survives when this step is left, and can also be changed
   * from outside.
   */
  device: HandoffDevice;
  onDeviceChange: (device: HandoffDevice) => void;
  /**
   * Only reports the press. In `InviteShareFlow` it leads to the device `computer`, which replaces
   * the QR code here by the address.
   */
  onCantScan: () => void;
  readerGender: ReaderGender;
};

/** How an invited person who is present gets the application: by a QR code on phones, by an address on computers. */
export function InstallStep({ invitee: { ref, g }, device, onDeviceChange, onCantScan, readerGender }: Props) {
  // Either value may be missing. The instructions are then shown without the QR code or the
  // address.
  const { downloadUrl, appDisplay } = useHandoffUrls();
  // The beginning of a sentence that both branches complete: the verb addresses the reader, and
  // `ref` refers to the invited person. The endings need `g`, because their verbs agree with that
  // person.
  const request = `${forReader(INVITER_COPY.ask, readerGender)} ${ref}`;
  return (
    <View className="items-center gap-5">
      <DeviceTabs value={device} onChange={onDeviceChange} />
      {device === 'mobile' ? (
        <>
          <Text className="text-center">
            {`${request} ${g(
              'أن يمسح الرمز التالي باستخدام كاميرا جواله أو متصفحه على الجوال لتحميل التطبيق.',
              'أن تمسح الرمز التالي باستخدام كاميرا جوالها أو متصفحها على الجوال لتحميل التطبيق.',
            )}`}
          </Text>
          {downloadUrl && (
            <BrandedQrCode value={downloadUrl} size={200} label="رمز تحميل التطبيق" testID="install-qr" />
          )}
          <Button variant="link" testID="install-cant-scan" onPress={onCantScan}>
            <ButtonText className="underline">{g('لا يستطيع مسح الرمز؟', 'لا تستطيع مسح الرمز؟')}</ButtonText>
          </Button>
        </>
      ) : (
        <>
          <Text className="text-center">{`${request} ${g('أن يفتح', 'أن تفتح')} العنوان التالي في المتصفح:`}</Text>
          {appDisplay && <AddressToReadOut address={appDisplay} testID="install-address" />}
        </>
      )}
    </View>
  );
}
