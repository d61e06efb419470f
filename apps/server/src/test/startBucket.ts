/*
 * Runs an S3 server inside the test process, on a temporary folder and a free local port. An HTTP
 * server stands in front of the package: it answers the listing and the aborting of a multipart
 * upload from the files on disk and passes other requests on. `stop` closes the server before it
 * deletes the folder.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync, statSync } from 'node:fs';
import { createServer } from 'node:http';
import { createRequire } from 'node:module';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

const S3rver = createRequire(import.meta.url)('s3rver');

/** An S3 service with one bucket, of this process. `corsRule` says who may use it from a page. */
export const startBucket = async ({ corsRule }: { corsRule?: string } = {}) => {
  const directory = mkdtempSync(join(tmpdir(), 'quorvelane-bucket-'));
  const configs = corsRule ? [`<CORSConfiguration><CORSRule>${corsRule}</CORSRule></CORSConfiguration>`] : [];
  const service = new S3rver({ directory, silent: true, configureBuckets: [{ name: 'files', configs }] });
  await service.configureBuckets();
  const answer = service.callback();
  const uploads: string = service.store.getResourcePath('files', undefined, 'uploads');

  // Each part lies in a file named by its number, with its hash beside it: `1` and `1.md5`. The
  // filter keeps the first kind.
  const listParts = (upload: string) =>
    readdirSync(upload)
      .filter((name) => /^\d+$/.test(name))
      .map((name) => {
        const etag = readFileSync(join(upload, `${name}.md5`), 'utf8');
        const { size } = statSync(join(upload, name));
        return `<Part><PartNumber>${name}</PartNumber><ETag>&quot;${etag}&quot;</ETag><Size>${size}</Size></Part>`;
      });

  // The package lacks two of the calls that every real service knows.
  const server = createServer((request, response) => {
    // `request.url` holds just a path and query, so `URL` needs a base; the host in it plays no
    // role.
    const uploadId = new URL(request.url ?? '', 'http://localhost').searchParams.get('uploadId');
    // Without an id this is the folder of all uploads, which is why both branches below test the
    // id first.
    const upload = join(uploads, uploadId ?? '');
    if (uploadId && request.method === 'GET') {
      response.end(`<ListPartsResult>${listParts(upload).join('\n')}</ListPartsResult>`);
    } else if (uploadId && request.method === 'DELETE') {
      rmSync(upload, { recursive: true, force: true });
      response.writeHead(204).end();
    } else {
      answer(request, response);
    }
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const origin = `127.0.0.1:${(server.address() as AddressInfo).port}`;

  return {
    address: `http://S3RVER:S3RVER@${origin}/files`,
    /** The names of all that lies in it. */
    list: () => readdirSync(join(directory, 'files'), { recursive: true }).map(String),
    stop: async () => {
      // `close` waits for open connections, so ones that clients keep alive would hold it up.
      server.closeAllConnections();
      await new Promise((resolve) => server.close(resolve));
      rmSync(directory, { recursive: true, force: true });
    },
  };
};
