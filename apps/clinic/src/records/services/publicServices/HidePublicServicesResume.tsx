/*
 * Lets a hook run for as long as this component is mounted.
 */
import { useHidePublicServicesResume } from './useHidePublicServicesResume';

/** Renders nothing; runs `useHidePublicServicesResume`. */
export default function HidePublicServicesResume() {
  useHidePublicServicesResume();
  return null;
}
