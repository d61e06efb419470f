import { Stack } from 'expo-router';
import { FabProvider } from '#/components/floating/FabProvider';
import { FabSlot } from '#/components/floating/FabSlot';
import { ProtectedScreen } from '#/components/permissions/ProtectedScreen';

/** The tab of all treatments: their list, and above it the page of the one that was opened. */
export const TreatmentsLayout = () => (
  <ProtectedScreen ability={{ on: 'treatments', action: 'read_any' }}>
    <FabProvider>
      <Stack screenOptions={{ headerShown: false, animation: 'none' }} />
      <FabSlot />
    </FabProvider>
  </ProtectedScreen>
);
