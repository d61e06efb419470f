import { deriveWebsite } from './deriveWebsite';

/** Completes an address, which may be a host alone; null where it is empty or invalid. */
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

/** An address as people read it out: without its scheme and final slashes. */
export const formatDownloadUrlForDisplay = (address: string) =>
  address
    .replace(/^[a-z][a-z\d+.-]*:\/\//i, '')
    .replace(/\/+$/, '')
    .trim();

type Places = {
  /** The page's own origin; undefined on phones. */
  origin: string | undefined;
  envWebsite: string | undefined;
};

/** The public website, where the application is found. A server with all services has it below its own address. */
export const resolveDownloadWebsite = ({ origin, envWebsite }: Places) =>
  downloadAppUrl(envWebsite?.startsWith(`${origin}/`) ? envWebsite : deriveWebsite(origin) || envWebsite);

/** The address of the website's section on how to get the application. */
export const downloadSectionOf = (website: string | null): string | null => {
  const url = downloadAppUrl(website);
  return url && `${url.replace(/#.*$/, '')}#download`;
};
