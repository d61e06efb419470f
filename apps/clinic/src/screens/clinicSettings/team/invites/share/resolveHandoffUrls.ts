import {
  downloadAppUrl,
  downloadSectionOf,
  formatDownloadUrlForDisplay,
  resolveDownloadWebsite,
} from '#/library/environment/resolveDownloadWebsite';

/** The invited person's device: a phone or tablet, or a computer. */
export type HandoffDevice = 'mobile' | 'computer';

export type HandoffUrls = {
  /** The page from which phones download the application. */
  downloadUrl?: string;
  /** The address of the web application. */
  appUrl?: string;
  /** `appUrl` in a short form to be read out. */
  appDisplay?: string;
};

type Places = { origin: string | undefined; envWebsite: string; envAppBaseUrl: string };

export const resolveHandoffUrls = ({ origin, envWebsite, envAppBaseUrl }: Places): HandoffUrls => {
  const appUrl = downloadAppUrl(origin || envAppBaseUrl)?.replace(/\/+$/, '');
  return {
    downloadUrl: downloadSectionOf(resolveDownloadWebsite({ origin, envWebsite })) ?? undefined,
    appUrl,
    appDisplay: appUrl && formatDownloadUrlForDisplay(appUrl),
  };
};
