import { Stack } from 'expo-router';

/** The list of labs, with the page of a single lab above it. */
export const LabsLayout = () => <Stack screenOptions={{ headerShown: false, animation: 'none' }} />;
