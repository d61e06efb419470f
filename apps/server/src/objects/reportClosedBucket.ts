import { reportFailure } from '../http/reportFailure.ts';

/** The CORS preflight requests of a page that sends and fetches files. */
const REQUESTS: Record<string, string>[] = [
  { 'access-control-request-method': 'PUT', 'access-control-request-headers': 'content-type' },
  { 'access-control-request-method': 'GET' },
];

/**
 * Reports a bucket whose CORS rules let no page of `origin` send or fetch files. Nobody would notice otherwise: to
 * browsers, it looks like an outage, and their files wait for its end.
 */
export const reportClosedBucket = async (address: string, origin: string): Promise<void> => {
  const bucket = new URL(address);
  const isOpenTo = async (request: Record<string, string>) => {
    const answer = await fetch(bucket.origin + bucket.pathname, { method: 'OPTIONS', headers: { origin, ...request } });
    return answer.headers.has('access-control-allow-origin');
  };
  try {
    if ((await Promise.all(REQUESTS.map(isOpenTo))).every(Boolean)) return;
  } catch {
    // The bucket is out of reach for now, which says nothing about its rules.
    return;
  }
  reportFailure(
    'OBJECT_STORAGE',
    `No photos and papers can be sent or fetched. The CORS rules of the bucket ${bucket.pathname.slice(1)} must allow GET and PUT, with the header content-type, from ${origin}.`,
  );
};
