/*
 * Builds the buttons and menu entries for sending a text through the share sheet, WhatsApp or the
 * clipboard. The viewport decides between short and long labels, and the device's abilities decide
 * which actions exist and where they go. Each action runs its own callback only after it has
 * succeeded. Failures of the share sheet and of WhatsApp are logged and shown as an alert here, so
 * callers don't have to handle them.
 */
import Copy from 'lucide-react-native/icons/copy';
import Share2 from 'lucide-react-native/icons/share-2';
import { useAlert } from '#/components/alert/useConfirm';
import type { IconComponent } from '#/components/Icon';
import { WhatsAppIcon } from '#/components/icons/WhatsAppIcon';
import { useCopyable } from '#/components/useCopyable';
import { useIsMobile } from '#/components/viewport';
import { useCanOpenWhatsApp, useOpenWhatsApp } from '#/components/whatsapp/useOpenWhatsApp';
import { shareSheet } from '#/device/shareSheet';
import { createLogger } from '#/library/logging/createLogger';

const logger = createLogger('ShareMessageActions');

type Label = {
  /** For narrow screens. */
  short: string;
  long: string;
};

export type ShareMessageLabels = {
  share: Label;
  whatsapp: Label;
  /**
   * `done` replaces the copy label in the tooltip after copying and has no short form.
   */
  copy: Label & { done: string };
  shareFailed: string;
  whatsappFailed: string;
};

export type ShareMessageAction = {
  id: 'whatsapp' | 'share' | 'copy';
  label: string;
  icon: IconComponent;
  onPress: () => void;
};

type Options = {
  message: string;
  url: string;
  labels: ShareMessageLabels;
  onShared?: () => void;
  onSharedWhatsApp?: () => void;
  onCopied?: () => void;
};

/** The ways to share a text that this device supports. */
export const useShareMessageActions = ({ message, url, labels, onShared, onSharedWhatsApp, onCopied }: Options) => {
  const isCompact = useIsMobile();
  const canOpenWhatsApp = useCanOpenWhatsApp();
  const openWhatsApp = useOpenWhatsApp();
  const alert = useAlert();
  const showFailure = (failure: string) => alert('خطأ', failure, [{ text: 'إلغاء', style: 'cancel' }]);
  const labelOf = ({ short, long }: Label) => (isCompact ? short : long);
  const copying = useCopyable(message, { copyText: labelOf(labels.copy), copyDoneText: labels.copy.done });

  const share: ShareMessageAction = {
    id: 'share',
    label: labelOf(labels.share),
    icon: Share2,
    onPress: async () => {
      try {
        await shareSheet.open(message, url);
        onShared?.();
      } catch (error) {
        logger.error('Failed to share message', error);
        showFailure(labels.shareFailed);
      }
    },
  };
  const whatsapp: ShareMessageAction = {
    id: 'whatsapp',
    label: labelOf(labels.whatsapp),
    icon: WhatsAppIcon,
    // There are three outcomes: a truthy result is reported as shared, a falsy one does nothing
    // more, and an error is logged and shown.
    onPress: async () => {
      try {
        // Without a phone number: the recipient is chosen in WhatsApp.
        if (await openWhatsApp({ text: message })) onSharedWhatsApp?.();
      } catch (error) {
        logger.error('Failed to open WhatsApp', error);
        showFailure(labels.whatsappFailed);
      }
    },
  };
  const copy: ShareMessageAction = {
    id: 'copy',
    label: labelOf(labels.copy),
    icon: Copy,
    // Unlike the other two actions this one shows no alert; a falsy result only skips `onCopied`.
    onPress: async () => {
      if (await copying.onPress()) onCopied?.();
    },
  };

  const canShare = shareSheet.isAvailable;
  // Where the browser has no share sheet, WhatsApp gets a button of its own instead.
  const isWhatsAppInMenu = !isCompact && canShare;
  // Copying is always offered, and always last. With WhatsApp and a share sheet, a narrow screen
  // gets WhatsApp, share, copy and an empty menu, while a wide one gets share and copy with
  // WhatsApp in the menu. Without a sheet the menu is empty at either width.
  return {
    mainActions: [...(canOpenWhatsApp && !isWhatsAppInMenu ? [whatsapp] : []), ...(canShare ? [share] : []), copy],
    moreMenuActions: canOpenWhatsApp && isWhatsAppInMenu ? [whatsapp] : [],
    copyTooltipProps: copying.tooltipProps,
    copyTooltipText: copying.tooltipText,
  };
};
