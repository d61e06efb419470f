import { openBrowserAsync } from 'expo-web-browser';
import { aboveLayers } from '../systemSheets';

/** Shows a page of the website in a sheet over the application. */
export const openInAppBrowser = async (url: string) => {
  await aboveLayers(() => openBrowserAsync(url));
};
