import { useValue } from '@legendapp/state/react';
import { useCallback } from 'react';
import {
  getAvailableWhatsAppMethods,
  openWhatsAppWithMethod,
  resolvedWhatsAppMethod$,
  whatsappOpenMethodPreference$,
} from '#/library/whatsapp/openWhatsApp';
import type { WhatsAppChat } from '#/library/whatsapp/whatsAppChat';
import { useRequestWhatsAppMethod } from './WhatsAppMethodPromptProvider';

export const useCanOpenWhatsApp = () => getAvailableWhatsAppMethods().length > 0;

/** For the setting that says how chats are opened. */
export const useWhatsAppMethods = () => {
  const available = getAvailableWhatsAppMethods();
  return { available, resolved: useValue(resolvedWhatsAppMethod$), canChoose: available.length > 1 };
};

/**
 * Opens a chat. If the device has several ways and the user hasn't chosen one yet, it asks first. Resolves to false if
 * they close the question; rejects if the system refuses.
 */
export const useOpenWhatsApp = () => {
  const requestMethod = useRequestWhatsAppMethod();
  return useCallback(
    async (chat: WhatsAppChat): Promise<boolean> => {
      if (whatsappOpenMethodPreference$.peek() || getAvailableWhatsAppMethods().length <= 1) {
        await openWhatsAppWithMethod(resolvedWhatsAppMethod$.peek(), chat);
        return true;
      }
      const method = await requestMethod();
      if (!method) return false;
      whatsappOpenMethodPreference$.set(method);
      await openWhatsAppWithMethod(method, chat);
      return true;
    },
    [requestMethod],
  );
};
