import { Slot } from 'expo-router';
import { lazyPart } from '#/components/lazyPart';

const IntakeFormsLayout = lazyPart(async () => ({
  default: (await import('#/screens/clinicSettings/intakeForms/IntakeFormsLayout')).IntakeFormsLayout,
}));

export default () => (
  <IntakeFormsLayout>
    <Slot />
  </IntakeFormsLayout>
);
