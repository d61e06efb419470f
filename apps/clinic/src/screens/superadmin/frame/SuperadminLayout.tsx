import { Stack } from 'expo-router';
import { SuperadminDbProvider } from './SuperadminDbContext';

/** The pages of the console, one over the other. */
export const SuperadminLayout = () => (
  <SuperadminDbProvider>
    <Stack screenOptions={{ headerShown: false, animation: 'none' }} />
  </SuperadminDbProvider>
);
