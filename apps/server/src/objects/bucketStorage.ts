import { createHash } from 'node:crypto';
import { DAY_SECONDS } from '@quorvelane/domain/durations';
import { AwsClient, AwsV4Signer } from 'aws4fetch';
import { cachingOf } from './fileKey.ts';
import { isShown } from './isShown.ts';
import type { ObjectStorage } from './ObjectStorage.ts';

const readTag = (xml: string, name: string) => new RegExp(`<${name}>(?:"|&quot;|&#34;)?([^<&"]*)`).exec(xml)?.[1] ?? '';

/** The ETag that S3 gives to an object that was uploaded in parts, even in a single one. */
const joinEtags = (etags: readonly string[]) => {
  const hash = createHash('md5');
  for (const etag of etags) hash.update(Buffer.from(etag, 'hex'));
  return `${hash.digest('hex')}-${etags.length}`;
};

/**
 * Object storage in the bucket of an S3 service. The devices send and fetch there, past this server, so every upload is
 * one in parts: what was sent becomes an object only when the server has seen that it is whole.
 *
 *     makeBucketStorage('https://KEY:SECRET@s3.eu-central-1.amazonaws.com/clinic-files')
 */
export const makeBucketStorage = (address: string): ObjectStorage & { origin: string } => {
  const bucket = new URL(address);
  const key = {
    service: 's3',
    region: bucket.searchParams.get('region') ?? undefined,
    accessKeyId: decodeURIComponent(bucket.username),
    secretAccessKey: decodeURIComponent(bucket.password),
  };
  const client = new AwsClient({ ...key, retries: 3 });

  const urlOf = (name: string, query: Record<string, string> = {}) => {
    const url = new URL(`${bucket.origin}${bucket.pathname.replace(/\/$/, '')}/${name}`);
    url.search = String(new URLSearchParams(query));
    return url;
  };

  /** Undefined when the object or upload doesn't exist. */
  const request = async (method: string, url: URL, body?: BodyInit, contentType?: string) => {
    const headers: HeadersInit = contentType ? { 'content-type': contentType } : {};
    const response = await client.fetch(String(url), { method, body, headers });
    if (response.status === 404 && method !== 'POST' && method !== 'PUT') return undefined;
    if (!response.ok) throw new Error(`The object storage answers ${response.status}: ${await response.text()}`);
    return response;
  };

  /** A presigned URL: it allows exactly this method and these headers until `expiresAt`. */
  const presign = async (method: string, url: URL, expiresAt: number, headers?: HeadersInit) => {
    const now = Math.floor(Date.now() / 1000);
    // A URL that is valid for days stays the same all day, so that browsers find in their cache what they have fetched.
    const from = expiresAt - now > DAY_SECONDS ? now - (now % DAY_SECONDS) : now;
    url.searchParams.set('X-Amz-Expires', String(expiresAt - from));
    const datetime = new Date(from * 1000).toISOString().replace(/[:-]|\.\d{3}/g, '');
    const signer = new AwsV4Signer({
      ...key,
      method,
      url: String(url),
      headers,
      datetime,
      signQuery: true,
      allHeaders: true,
    });
    return String((await signer.sign()).url);
  };

  const partsOf = async (name: string, uploadId: string) => {
    const list = await (await request('GET', urlOf(name, { uploadId })))?.text();
    return [...(list ?? '').matchAll(/<Part>.*?<\/Part>/gs)].map(([part]) => ({
      number: readTag(part, 'PartNumber'),
      etag: readTag(part, 'ETag'),
      size: Number(readTag(part, 'Size')),
    }));
  };

  return {
    origin: bucket.origin,
    tellsOfParts: false,
    begin: async (name, contentType) => {
      const begun = await request('POST', urlOf(name, { uploads: '' }), undefined, contentType);
      return readTag((await begun?.text()) ?? '', 'UploadId');
    },
    partAddress: ({ key: name, uploadId, partNumber, size }, expiresAt) =>
      presign('PUT', urlOf(name, { uploadId, partNumber: String(partNumber) }), expiresAt, {
        'content-length': String(size),
      }),
    arrived: async (name, uploadId) => {
      const parts = await partsOf(name, uploadId);
      return { size: parts.reduce((sum, { size }) => sum + size, 0), etag: joinEtags(parts.map(({ etag }) => etag)) };
    },
    complete: async (name, uploadId) => {
      const parts = await partsOf(name, uploadId);
      const list = parts.map(
        ({ number, etag }) => `<Part><PartNumber>${number}</PartNumber><ETag>"${etag}"</ETag></Part>`,
      );
      const body = `<CompleteMultipartUpload>${list.join('')}</CompleteMultipartUpload>`;
      const answer = (await (await request('POST', urlOf(name, { uploadId }), body, 'application/xml'))?.text()) ?? '';
      // S3 may answer with status 200 before it knows whether it succeeds.
      if (!answer.includes('<CompleteMultipartUploadResult')) throw new Error(`The object storage answers: ${answer}`);
    },
    abort: async (name, uploadId) => void (await request('DELETE', urlOf(name, { uploadId }))),

    find: async (name) => {
      const found = await request('HEAD', urlOf(name));
      if (!found) return undefined;
      const etag = found.headers.get('etag')?.replaceAll('"', '') ?? '';
      return { size: Number(found.headers.get('content-length')), etag };
    },
    address: (name, contentType, expiresAt) =>
      presign(
        'GET',
        urlOf(name, {
          'response-content-type': contentType,
          'response-cache-control': cachingOf(name, 86_400),
          ...(!isShown(contentType) && { 'response-content-disposition': 'attachment' }),
        }),
        expiresAt,
      ),
    read: async (name) => {
      const found = await request('GET', urlOf(name));
      if (!found) throw new Error(`The object storage has lost ${name}`);
      return Buffer.from(await found.arrayBuffer());
    },
    write: async (name, content, contentType) => {
      const written = await request('PUT', urlOf(name), new Uint8Array(content), contentType);
      return written?.headers.get('etag')?.replaceAll('"', '') ?? '';
    },
    remove: async (name) => void (await request('DELETE', urlOf(name))),
  };
};
