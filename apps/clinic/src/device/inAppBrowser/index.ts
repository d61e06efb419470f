import { openBrowserAsync } from 'expo-web-browser';

/** Shows a page of the website in a sheet over the application. */
export const openInAppBrowser = async (url: string) => {
  await openBrowserAsync(url);
};
