import type { ReactNode } from 'react';
import { QuestionHost } from './alert/QuestionHost';
import { ToastHost } from './ToastHost';
import { useSpaceBar } from './useSpaceBar';
import { WhatsAppMethodPromptProvider } from './whatsapp/WhatsAppMethodPromptProvider';

/** Stands once around all screens, and lays toasts and questions over them. */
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
