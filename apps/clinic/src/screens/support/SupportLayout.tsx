import { Stack } from 'expo-router';

/** The list of conversations, and the open one above it. */
export const SupportLayout = () => <Stack screenOptions={{ headerShown: false, animation: 'none' }} />;
