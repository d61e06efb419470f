import type { Page } from 'playwright-core';
import { dataSystemOf } from './dataSystemOf.ts';

/** Gives the address of a file of so many bytes, as if somebody had picked it. */
export const pickFile = (page: Page, bytes: number): Promise<string> =>
  page.evaluate((bytes) => URL.createObjectURL(new Blob([new Uint8Array(bytes)])), bytes);

/** Has a page send a picked file as a profile picture, without a screen. Gives its id. */
export const sendFile = async (page: Page, source: string): Promise<string> => {
  const system = await dataSystemOf(page);
  return system.evaluate(async (system, source) => {
    const session = Object.values(localStorage).find((text) => text.includes('refresh_token'));
    const userId: string = JSON.parse(session ?? '').user.id;
    const id = crypto.randomUUID();
    const now = new Date().toISOString();
    await system.powersync.execute(
      `insert into files (id, owner_user_id, collection, storage_path, mime_type, upload_status, created_at, updated_at)
      values (?, ?, 'profile_picture', ?, 'image/png', 'queued', ?, ?)`,
      [id, userId, `user/${userId}/profile_picture/${id}`, now, now],
    );
    const engine = await system.ensureDocuments();
    await engine.stageUpload(id, source, 'profile_picture');
    URL.revokeObjectURL(source);
    await engine.enqueueUpload(id);
    return id;
  }, source);
};
