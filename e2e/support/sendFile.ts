import type { Page } from 'playwright-core';
import { dataSystemOf } from './dataSystemOf.ts';

/** Has a page send a profile picture of so many bytes, without a screen. Gives the file's id. */
export const sendFile = async (page: Page, bytes: number): Promise<string> => {
  const system = await dataSystemOf(page);
  return system.evaluate(async (system, bytes) => {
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
    const source = URL.createObjectURL(new Blob([new Uint8Array(bytes)]));
    await engine.stageUpload(id, source, 'profile_picture');
    URL.revokeObjectURL(source);
    await engine.enqueueUpload(id);
    return id;
  }, bytes);
};
