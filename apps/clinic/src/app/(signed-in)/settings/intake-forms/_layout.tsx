/*
 * Wraps the intake form pages in a lazily loaded layout; `Slot` renders the page of the current
 * address inside it.
 */
import { Slot } from 'expo-router';
import { lazyPage } from '#/components/boundaries/lazyPage';

const IntakeFormsLayout = lazyPage(async () => ({
  default: (await import('#/screens/clinicSettings/intakeForms/IntakeFormsLayout')).IntakeFormsLayout,
}));

export default () => (
  <IntakeFormsLayout>
    <Slot />
  </IntakeFormsLayout>
);
