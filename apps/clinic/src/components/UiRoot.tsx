import type { ReactNode } from 'react';
import { QuestionHost } from './alert/QuestionHost';
import { ToastHost } from './ToastHost';
import { useSpaceBar } from './useSpaceBar';
import { WhatsAppMethodPromptProvider } from './whatsapp/WhatsAppMethodPromptProvider';

/** Wraps all screens once, and shows toasts and questions above them. */
export function UiRoot({ children }: { children: ReactNode }) {
  useSpaceBar();
  return (
    <>
      <WhatsAppMethodPromptProvider>{children}</WhatsAppMethodPromptProvider>
      <ToastHost />
      <QuestionHost />
    </>
  );
}
