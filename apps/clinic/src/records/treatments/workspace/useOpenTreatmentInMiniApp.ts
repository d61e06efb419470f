import { useIsMiniAppHostAvailable } from '#/components/miniApps/miniAppHeader';
import { openTreatmentInMiniApp } from './openInMiniApp';

/** Returns `openTreatmentInMiniApp`, or null on screens without mini apps, where treatments open by links. */
export const useOpenTreatmentInMiniApp = () => (useIsMiniAppHostAvailable() ? openTreatmentInMiniApp : null);
