import { createContext, type ReactNode, Suspense, useCallback, useContext, useRef, useState } from 'react';
import type { WhatsAppMethod } from '#/library/whatsapp/whatsAppMethods';
import { lazyPart } from '../lazyPart';

const load = () => import('./WhatsAppMethodPromptDialog');
const WhatsAppMethodPromptDialog = lazyPart(load);

type Answer = WhatsAppMethod | null;
type Request = () => Promise<Answer>;

const RequestContext = createContext<Request>(async () => null);

/** Asks how to open WhatsApp; resolves to null if the user closes the question. */
export const useRequestWhatsAppMethod = () => useContext(RequestContext);

/** Must wrap all screens once. */
export function WhatsAppMethodPromptProvider({ children }: { children: ReactNode }) {
  const [isOpen, setIsOpen] = useState(false);
  const [wasRequested, setWasRequested] = useState(false);
  const pending = useRef<(answer: Answer) => void>(undefined);

  const settle = useCallback((answer: Answer) => {
    pending.current?.(answer);
    pending.current = undefined;
    setIsOpen(false);
  }, []);
  const request = useCallback<Request>(async () => {
    // Loaded first: a failure should reject this promise, not reach the error boundary around the screens.
    await load();
    settle(null);
    setWasRequested(true);
    setIsOpen(true);
    return new Promise((resolve) => {
      pending.current = resolve;
    });
  }, [settle]);

  return (
    <RequestContext.Provider value={request}>
      {children}
      {wasRequested && (
        <Suspense>
          <WhatsAppMethodPromptDialog isOpen={isOpen} onClose={() => settle(null)} onSubmit={settle} />
        </Suspense>
      )}
    </RequestContext.Provider>
  );
}
