import { Stack } from 'expo-router';
import { SuperadminDbProvider } from './SuperadminDbContext';

/** The stack of the console's pages. */
export const SuperadminLayout = () => (
  <SuperadminDbProvider>
    <Stack screenOptions={{ headerShown: false, animation: 'none' }} />
  </SuperadminDbProvider>
);
