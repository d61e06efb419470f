import { Stack } from 'expo-router';

/** The conversations, with the one that is read over them. */
export const SupportLayout = () => <Stack screenOptions={{ headerShown: false, animation: 'none' }} />;
