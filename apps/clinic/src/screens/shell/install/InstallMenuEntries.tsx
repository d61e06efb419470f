/*
 * Adds up to two independent entries to a menu: one acts on the offer for this device, the other
 * asks the parent to open the download layer. Both are decided by useInstallOffer, and with
 * neither the fragment is empty. Only the first reports that it was shown.
 */
import Download from 'lucide-react-native/icons/download';
import Smartphone from 'lucide-react-native/icons/smartphone';
import { useEffect } from 'react';
import { BetaBadge } from '#/components/BetaBadge';
import { menuParts } from '#/components/layers/MenuParts';
import { useInstallOffer } from '#/library/installOffer/useInstallOffer';
import { INSTALL_APP_LABEL } from './installAppLabel';

const { Item, Label, Icon } = menuParts;

type Props = {
  /** Whether the side rail already has a button for installing. */
  isOfferedInRail: boolean;
  /**
   * Called for the phone entry. The parent keeps the layer's state, since the layer is rendered
   * outside of the menu.
   */
  onOpenDownload: () => void;
};

/** The profile menu's entries that install the application on this device and, on computers, on a phone. */
export default function InstallMenuEntries({ isOfferedInRail, onOpenDownload }: Props) {
  const { offer, act, trackShown, isBeta, showPhoneQr } = useInstallOffer();
  // With a button in the rail, this entry would offer the same twice, and "menu" would be reported
  // as well.
  const isOffered = offer.kind !== 'none' && !isOfferedInRail;
  useEffect(() => {
    if (isOffered) trackShown('menu');
  }, [isOffered, trackShown]);
  return (
    <>
      {isOffered && (
        <Item textValue={INSTALL_APP_LABEL} testID="install-app" onPress={() => act('menu')}>
          <Icon as={Download} />
          <Label>{INSTALL_APP_LABEL}</Label>
          {isBeta && <BetaBadge size="sm" />}
        </Item>
      )}
      {showPhoneQr && (
        <Item textValue="تنزيل التطبيق" testID="download-app-item" onPress={onOpenDownload}>
          <Icon as={Smartphone} />
          <Label>تنزيل التطبيق</Label>
        </Item>
      )}
    </>
  );
}
