import { useHidePublicServicesResume } from './useHidePublicServicesResume';

/** Goes on in the background with what the first steps of a clinic have begun. */
export default function HidePublicServicesResume() {
  useHidePublicServicesResume();
  return null;
}
