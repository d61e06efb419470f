import { type Href, router } from 'expo-router';

/** Opens a page in place of the current one, to which "back" then doesn't return. */
export const leaveTo = (path: Href) => router.replace(path);
