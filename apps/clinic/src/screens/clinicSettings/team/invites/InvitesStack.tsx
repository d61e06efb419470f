import { Stack } from 'expo-router';

/** The list of invitations, and the sheet above it that shares one. */
export const InvitesStack = () => (
  <Stack screenOptions={{ headerShown: false, animation: 'none' }}>
    <Stack.Screen name="index" />
    <Stack.Screen name="[inviteId]" options={{ presentation: 'containedTransparentModal', animation: 'fade' }} />
  </Stack>
);
