import { type Href, router } from 'expo-router';

/** Goes there without a way back. */
export const leaveTo = (path: Href) => router.replace(path);
