import { links } from '#/device/links';
import { env$ } from '#/library/environment/environment';
import { downloadSectionOf } from '#/library/environment/resolveDownloadWebsite';
import { createLogger } from '#/library/logging/createLogger';

const logger = createLogger('openApkDownloadPage');

/** Opens the page where people download the newest package by hand. Resolves to whether it could be opened. */
export const openApkDownloadPage = async (): Promise<boolean> => {
  const page = downloadSectionOf(env$.peek().website);
  if (!page) {
    logger.error('Cannot open APK download page: env.website is empty');
    return false;
  }
  try {
    await links.open(page);
    return true;
  } catch (error) {
    logger.error('Failed to open APK download page', page, error);
    return false;
  }
};
