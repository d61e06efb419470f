import { Stack } from 'expo-router';

/** Stands directly above the accounts' routes: only there does the router give each account a page of its own. */
export const AccountStack = () => <Stack screenOptions={{ headerShown: false, animation: 'none' }} />;
