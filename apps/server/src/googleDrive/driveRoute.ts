/*
 * Serves a page that lists the files of each account in `driveAccounts`, and the files themselves
 * under the account's `subject` and the file's id. Both routes read the folders anew through
 * `listDrive`, so a file shows as soon as it is saved.
 */
import { Hono } from 'hono';
import { html } from 'hono/html';
import type { SecureHeadersVariables } from 'hono/secure-headers';
import { answerFile } from '../http/answerFile.ts';
import { localPage, localPageHeaders } from '../http/localPage.ts';
import type { Store } from '../store/store.ts';
import { type DriveFile, driveAccounts, listDrive } from './driveFiles.ts';

export const DRIVE_PATH = '/google-drive';

const MEGABYTE = 1024 * 1024;
/**
 * Below one megabyte up to two decimals are shown, from there on none: 524288 bytes give 0.5, and
 * 3400000 give 3.
 */
const sizeOf = ({ size }: DriveFile) =>
  (size / MEGABYTE).toLocaleString('ar-SY', { maximumFractionDigits: size < MEGABYTE ? 2 : 0 });

/** Stands in for Google Drive: shows what lies in each account. */
export const makeDriveRoute = (store: Store) =>
  new Hono<{ Variables: SecureHeadersVariables }>()
    .use(localPageHeaders)
    .get('/', async (c) => {
      c.header('cache-control', 'no-store');
      // The accounts are read side by side; `Promise.all` keeps their order.
      const accounts = await Promise.all(
        driveAccounts.map(async (account) => ({ ...account, files: await listDrive(store, account.subject) })),
      );
      const content = html`
        <p>هذه الصفحة بديل محلي عن Google Drive، وتعرض ما حُفظ في كل حساب تجريبي.</p>
        ${accounts.map(
          ({ subject, name, email, files }) => html`
            <h2 id="${subject}">${name} <bdi>${email}</bdi></h2>
            ${
              files.length > 0
                ? html`<ul>${files.map(
                    (file) => html`
                      <li>
                        <a href="${DRIVE_PATH}/${subject}/${file.id}"><bdi>${file.name}</bdi></a>
                        <footer>${file.savedAt.toLocaleString('ar-SY')}، ${sizeOf(file)} م.ب</footer>
                      </li>
                    `,
                  )}</ul>`
                : html`<p>لا ملفات هنا.</p>`
            }
          `,
        )}
      `;
      return c.html(localPage({ title: 'Google Drive', nonce: c.get('secureHeadersNonce') ?? '', content }));
    })
    .get('/:subject/:id', async (c) => {
      const { subject, id } = c.req.param();
      // The `subject` must be that of a known account before it becomes part of a folder's path,
      // and the id is only compared with those listed, so the path that is opened comes from
      // `listDrive`. An unknown account or id is answered as not found.
      const isKnown = driveAccounts.some((account) => account.subject === subject);
      const file = isKnown && (await listDrive(store, subject)).find((saved) => saved.id === id);
      return file ? answerFile(c, file) : c.notFound();
    });
