import { Stack } from 'expo-router';

export const unstable_settings = { anchor: 'index' };

export default () => <Stack screenOptions={{ headerShown: false, animation: 'none' }} />;
