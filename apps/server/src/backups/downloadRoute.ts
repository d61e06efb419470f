/*
 * Gives out addresses for copies and answers them with the file. The address carries only the id
 * of a challenge, whose subject holds the copy, the user and the session. The route reads that
 * subject back and checks session and right anew for each request, so an address given earlier
 * stops working once either is gone.
 */
import { stat } from 'node:fs/promises';
import { Hono } from 'hono';
import { html } from 'hono/html';
import type { SecureHeadersVariables } from 'hono/secure-headers';
import type { Session } from '../auth/accounts.ts';
import { challengesOf } from '../auth/challenges.ts';
import { answerFile } from '../http/answerFile.ts';
import { localPage, localPageHeaders } from '../http/localPage.ts';
import type { Services } from '../services.ts';
import { copyPath } from './copyFiles.ts';
import { copyName } from './copyName.ts';
import { mayKeepCopies } from './driveLinks.ts';

export const BACKUPS_PATH = '/backups';

/** A presigned URL for the file of a copy. It works for some minutes, as long as its owner stays signed in. */
export const downloadAddress = (
  { store }: Pick<Services, 'store'>,
  { backupId, session, origin }: { backupId: string; session: Pick<Session, 'userId' | 'sessionId'>; origin: string },
): string => {
  // findCopy splits this by the same slash and in the same order: "b1/u1/s1" gives copy b1, user
  // u1 and session s1. A change here must be made there, too.
  const subject = [backupId, session.userId, session.sessionId].join('/');
  return `${origin}${BACKUPS_PATH}/${challengesOf(store).begin('backup_download', subject).id}`;
};

export const makeDownloadRoute = ({ accounts, store, rows }: Pick<Services, 'accounts' | 'store' | 'rows'>) => {
  // Every failed check gives undefined, so the page looks the same whether the challenge, the
  // copy, the session or the right is lacking.
  const findCopy = (key: string) => {
    const { subject } = challengesOf(store).find('backup_download', key) ?? {};
    const [backupId, userId, sessionId] = subject?.split('/') ?? [];
    const backup = backupId ? rows.read('backup_records', backupId) : undefined;
    if (!backup?.download_available || !backup.organization_id || !userId) return undefined;
    if (!sessionId || !accounts.isSessionOpen(sessionId)) return undefined;
    // Who has lost the right since may still have the address.
    return mayKeepCopies({ rows }, userId, backup.organization_id) ? backup : undefined;
  };

  return new Hono<{ Variables: SecureHeadersVariables }>().use(localPageHeaders).get('/:key', async (c) => {
    c.header('cache-control', 'no-store');
    const backup = findCopy(c.req.param('key'));
    const path = backup && copyPath(store, backup.id);
    // A file that can't be read gives undefined and an empty one gives 0; both lead to the 404
    // page, even if the record calls the copy available.
    const size = path && (await stat(path).catch(() => undefined))?.size;
    if (!path || !size) {
      const nonce = c.get('secureHeadersNonce') ?? '';
      const content = html`<p>يمكن طلب رابط جديد من «النُّسَخ الأخيرة».</p><nav><a href="/settings/backups">العودة</a></nav>`;
      return c.html(localPage({ title: 'انتهت صلاحية رابط التحميل', nonce, content }), 404);
    }
    return answerFile(c, { id: backup.id, name: copyName(rows, backup), path, size });
  });
};
