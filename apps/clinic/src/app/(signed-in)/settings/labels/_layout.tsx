/*
 * Puts the patient and treatment label pages, rendered by `Slot`, inside one lazily loaded layout.
 */
import { Slot } from 'expo-router';
import { lazyPage } from '#/components/boundaries/lazyPage';

const LabelsLayout = lazyPage(async () => ({
  default: (await import('#/screens/clinicSettings/labels/LabelsLayout')).LabelsLayout,
}));

export default () => (
  <LabelsLayout>
    <Slot />
  </LabelsLayout>
);
