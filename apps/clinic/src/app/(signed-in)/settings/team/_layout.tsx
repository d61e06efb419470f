import { Slot } from 'expo-router';
import { lazyPart } from '#/components/lazyPart';

const TeamLayout = lazyPart(async () => ({
  default: (await import('#/screens/clinicSettings/team/TeamLayout')).TeamLayout,
}));

export default () => (
  <TeamLayout>
    <Slot />
  </TeamLayout>
);
