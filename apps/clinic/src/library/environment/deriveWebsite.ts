import { parseUrl } from '#/utils/parseUrl';

const LOCAL_HOSTS = ['localhost', '127.0.0.1', '10.0.2.2'];

/** The public website that belongs to the origin of a hosted application; empty for a local one. */
export const deriveWebsite = (origin: string | undefined): string => {
  if (!origin || LOCAL_HOSTS.includes(parseUrl(origin)?.hostname ?? '')) return '';
  // Only the host's first label: "myapp.clinic.example" is somebody else's without it.
  return origin.replace(/^([a-z]+:\/\/)app[-.]/i, '$1');
};
