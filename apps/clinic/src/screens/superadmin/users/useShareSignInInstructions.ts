/*
 * Builds the sign-in text for an account and hands it to the system's share sheet or to WhatsApp.
 * Both ways build the text from the input when called, and do nothing if the account has no way to
 * sign in. An error on the way is logged and shown in an alert instead of being passed on, so a
 * caller that awaits them can't tell success from failure.
 */
import { useValue } from '@legendapp/state/react';
import { useMemo } from 'react';
import { useOpenWhatsApp } from '#/components/whatsapp/useOpenWhatsApp';
import { showAlert } from '#/device/alert';
import { shareSheet } from '#/device/shareSheet';
import { env$ } from '#/library/environment/environment';
import { createLogger } from '#/library/logging/createLogger';
import { buildSignInInstructions, type SignInInstructionsInput } from './signInInstructions';

const logger = createLogger('ShareSignInInstructions');

type Input = Omit<SignInInstructionsInput, 'appBaseUrl'>;

const showFailure = (text: string) => showAlert('خطأ', text, [{ text: 'إلغاء', style: 'cancel' }]);

/** Sends a user instructions for signing in to their account. */
export const useShareSignInInstructions = () => {
  const appBaseUrl = useValue(() => env$.get().appBaseUrl);
  const openWhatsApp = useOpenWhatsApp();
  // The returned object stays the same until the address or the WhatsApp function changes, so
  // components can list it as a dependency.
  return useMemo(() => {
    const instructionsFor = (input: Input) => buildSignInInstructions({ appBaseUrl, ...input });
    return {
      instructionsFor,
      canShare: (input: Input) => instructionsFor(input) !== null,
      shareViaSystem: async (input: Input) => {
        const message = instructionsFor(input);
        if (!message) return;
        try {
          await shareSheet.open(message);
        } catch (error) {
          logger.error('Failed to share sign-in instructions', error);
          showFailure('تعذّرت مشاركة معلومات الدخول. يمكنك نسخها بدلًا من ذلك.');
        }
      },
      /** Opens WhatsApp, where the operator chooses the chat. */
      shareViaWhatsApp: async (input: Input) => {
        const text = instructionsFor(input);
        if (!text) return;
        try {
          await openWhatsApp({ text });
        } catch (error) {
          logger.error('Failed to open WhatsApp', error);
          showFailure('لم نستطع فتح تطبيق واتساب. تأكد من تثبيته على الجهاز.');
        }
      },
    };
  }, [appBaseUrl, openWhatsApp]);
};
