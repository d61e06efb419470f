import { toWesternDigits } from '@quorvelane/domain/arabic';
import { useEffect, useMemo, useState } from 'react';
import { showAlert } from '#/device/alert';
import { copyToClipboard } from '#/device/clipboard';
import { links } from '#/device/links';
import { isDesktopMac, isMobileOs } from '#/library/environment/deviceFacts';
import { createLogger } from '#/library/logging/createLogger';
import { showToast } from '../toast';
import { useIsMobile, useIsTouch } from '../viewport';
import { useCanOpenWhatsApp, useOpenWhatsApp } from '../whatsapp/useOpenWhatsApp';

const logger = createLogger('usePhoneContact');
const COPIED_SHOWN_MS = 1_000;
export const COPIED_LABEL = 'نُسِخ الرقم';

/** Confirms that a number was copied, for menus: they have already closed and can't show it themselves. */
export const showCopiedToast = () =>
  showToast({ id: 'phone-copied', text: COPIED_LABEL, tone: 'success', durationMs: 2_000 });

const tell = (message: string) => showAlert('خطأ', message, [{ text: 'إلغاء', style: 'cancel' }]);

/** Whether this device can call; on others, numbers are copied. A Mac calls through its owner's iPhone. */
export const useCanMakePhoneCalls = () => {
  const isMobile = useIsMobile();
  const isTouch = useIsTouch();
  return isMobile || isTouch || isMobileOs || isDesktopMac;
};

/**
 * Calls a number, writes to it on WhatsApp, or copies it. Each resolves to whether that was done, and shows its errors.
 *
 *     if (await contact.call(phone)) trackEvent('lab:called', { labId });
 */
export const usePhoneContact = () => {
  const canCall = useCanMakePhoneCalls();
  const canWrite = useCanOpenWhatsApp();
  const openWhatsApp = useOpenWhatsApp();
  const [copied, setCopied] = useState<{ actionId: string }>();

  useEffect(() => {
    if (!copied) return;
    const timer = setTimeout(() => setCopied(undefined), COPIED_SHOWN_MS);
    return () => clearTimeout(timer);
  }, [copied]);

  return useMemo(
    () => ({
      canCall,
      canWrite,
      /** The id of the action that has just copied a number. */
      copiedActionId: copied?.actionId,
      call: async (phone: string): Promise<boolean> => {
        try {
          // Phones don't dial the digits of other scripts.
          await links.open(`tel:${toWesternDigits(phone)}`);
          return true;
        } catch (error) {
          logger.error('Failed to open phone app', error);
          tell('لم نستطع فتح تطبيق الهاتف.');
          return false;
        }
      },
      copy: async (phone: string, actionId: string): Promise<boolean> => {
        const isCopied = await copyToClipboard(phone).catch(() => false);
        if (isCopied) setCopied({ actionId });
        else {
          logger.warn('The browser refused to copy a phone number');
          tell('لم نستطع نسخ الرقم.');
        }
        return isCopied;
      },
      /** Also false if the user cancels. */
      write: async (phone: string): Promise<boolean> => {
        try {
          return await openWhatsApp({ phone });
        } catch (error) {
          logger.error('Failed to open WhatsApp', error);
          tell('لم نستطع فتح تطبيق واتساب. تأكد من تثبيته على الجهاز.');
          return false;
        }
      },
    }),
    [canCall, canWrite, copied, openWhatsApp],
  );
};
