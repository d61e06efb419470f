import { createContext, type ReactNode, useContext } from 'react';

/** Asks for a second factor; resolves to whether it was given. */
export type StepUpRequester = (request: { reason?: string }) => Promise<boolean>;

export const StepUpRequesterContext = createContext<StepUpRequester>(async () => false);

export const StepUpProvider = ({ request, children }: { request: StepUpRequester; children: ReactNode }) => (
  <StepUpRequesterContext.Provider value={request}>{children}</StepUpRequesterContext.Provider>
);

export const useRequestStepUp = () => useContext(StepUpRequesterContext);
