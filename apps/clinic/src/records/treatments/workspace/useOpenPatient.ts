import { type Href, useRouter } from 'expo-router';
import { useIsMiniAppHostAvailable } from '#/components/miniApps/miniAppHeader';
import { openPatientInMiniApp } from './openInMiniApp';

/** Returns a function that opens a patient in the mini app or, if the screen has none, on their page. */
export const useOpenPatient = () => {
  const router = useRouter();
  const canStandBeside = useIsMiniAppHostAvailable();
  return (patientId: string) =>
    canStandBeside ? openPatientInMiniApp(patientId) : router.push(`/patients/${patientId}` as Href);
};
