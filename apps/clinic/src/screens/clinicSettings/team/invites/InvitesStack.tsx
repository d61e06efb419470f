import { Stack } from 'expo-router';

/** The list, with the sheet that shares an invitation over it. */
export const InvitesStack = () => (
  <Stack screenOptions={{ headerShown: false, animation: 'none' }}>
    <Stack.Screen name="index" />
    <Stack.Screen name="[inviteId]" options={{ presentation: 'containedTransparentModal', animation: 'fade' }} />
  </Stack>
);
