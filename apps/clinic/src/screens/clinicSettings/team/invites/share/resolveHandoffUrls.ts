import {
  downloadAppUrl,
  downloadSectionOf,
  formatDownloadUrlForDisplay,
  resolveDownloadWebsite,
} from '#/library/environment/resolveDownloadWebsite';

/** What the invited person will use: a phone or tablet, or a computer. */
export type HandoffDevice = 'mobile' | 'computer';

export type HandoffUrls = {
  /** Where the application for phones is found. */
  downloadUrl?: string;
  /** The web application. */
  appUrl?: string;
  /** The same, to be read out. */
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
