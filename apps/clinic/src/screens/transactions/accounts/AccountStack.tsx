import { Stack } from 'expo-router';

/** Only here, below a route of their own, does the router tell one account from the next. */
export const AccountStack = () => <Stack screenOptions={{ headerShown: false, animation: 'none' }} />;
