import { type Href, useRouter } from 'expo-router';
import { useIsMiniAppHostAvailable } from '#/components/miniApps/miniAppHeader';
import { openPatientInMiniApp } from './openInMiniApp';

/** Opens a patient beside the screen, or their page where nothing can stand there. */
export const useOpenPatient = () => {
  const router = useRouter();
  const canStandBeside = useIsMiniAppHostAvailable();
  return (patientId: string) =>
    canStandBeside ? openPatientInMiniApp(patientId) : router.push(`/patients/${patientId}` as Href);
};
