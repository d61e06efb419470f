import { createContext, type ReactNode, Suspense, useCallback, useContext, useRef, useState } from 'react';
import type { WhatsAppMethod } from '#/library/whatsapp/whatsAppMethods';
import { lazyPart } from '../lazyPart';

const load = () => import('./WhatsAppMethodPromptDialog');
const WhatsAppMethodPromptDialog = lazyPart(load);

type Answer = WhatsAppMethod | null;
type Request = () => Promise<Answer>;

const RequestContext = createContext<Request>(async () => null);

/** Asks how WhatsApp is to be opened; null when the question was closed without an answer. */
export const useRequestWhatsAppMethod = () => useContext(RequestContext);

/** Stands once around all screens. */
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
    // A dialog that can't be fetched must fail for who asked, not for the screens around it.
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
