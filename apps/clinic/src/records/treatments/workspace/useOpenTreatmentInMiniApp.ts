import { useIsMiniAppHostAvailable } from '#/components/miniApps/miniAppHeader';
import { openTreatmentInMiniApp } from './openInMiniApp';

/** Opens a treatment without an address; null where nothing can stand beside the screen, and a link opens it. */
export const useOpenTreatmentInMiniApp = () => (useIsMiniAppHostAvailable() ? openTreatmentInMiniApp : null);
