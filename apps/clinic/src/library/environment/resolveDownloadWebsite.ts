import { deriveWebsite } from './deriveWebsite';

/** A full address, also of a host that was given alone; null where there is none. */
export const downloadAppUrl = (address: string | null | undefined): string | null => {
  const text = address?.trim();
  if (!text) return null;
  try {
    const url = new URL(text.includes('://') ? text : `https://${text}`);
    return url.host ? url.href : null;
  } catch {
    return null;
  }
};

/** An address as people read it out: without scheme and without the strokes at its end. */
export const formatDownloadUrlForDisplay = (address: string) =>
  address
    .replace(/^[a-z][a-z\d+.-]*:\/\//i, '')
    .replace(/\/+$/, '')
    .trim();

type Places = {
  /** Where the page came from; none on phones. */
  origin: string | undefined;
  envWebsite: string | undefined;
};

/** The public website, where the application is found. */
export const resolveDownloadWebsite = ({ origin, envWebsite }: Places) =>
  downloadAppUrl(deriveWebsite(origin) || envWebsite);

/** The part of the website that says how to get the application. */
export const downloadSectionOf = (website: string | null): string | null => {
  const url = downloadAppUrl(website);
  return url && `${url.replace(/#.*$/, '')}#download`;
};
