/*
 * Keeps the team layout around its members and invites routes, which `Slot` renders as its
 * children.
 */
import { Slot } from 'expo-router';
import { lazyPage } from '#/components/boundaries/lazyPage';

const TeamLayout = lazyPage(async () => ({
  default: (await import('#/screens/clinicSettings/team/TeamLayout')).TeamLayout,
}));

export default () => (
  <TeamLayout>
    <Slot />
  </TeamLayout>
);
