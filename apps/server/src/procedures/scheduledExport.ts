import { Constants } from '@quorvelane/domain/enums';
import { z } from 'zod';
import { type BackupSettings, backupSettingsOf } from '../backups/backupSettings.ts';
import { downloadAddress } from '../backups/downloadRoute.ts';
import { copiesInWork, makeBackup } from '../backups/makeBackup.ts';
import { ApiError } from './ApiError.ts';
import { member, router } from './base.ts';
import { requireRecentFactor } from './secondFactor.ts';

export type BackupSettingsAnswer = BackupSettings & {
  /** The connected account of Google, and the member who connected it. */
  drive: { address: string; connectedBy: string | null; needsConsent: boolean } | null;
  isCopying: boolean;
};

const enums = Constants.public.Enums;

/** Reading the settings shows nothing of patients, and the page does it again and again while a copy is made. */
const reader = member('org_backups.read');
const keeper = reader.use(({ ctx, next }) => {
  requireRecentFactor(ctx.services, ctx.session);
  return next();
});

const GONE = 'لم تعد هذه النسخة متاحة للتحميل.';

/** The clinic's own copies of its data. */
export const scheduledExportRouter = router({
  getConnectUrl: keeper.input(z.object({ redirectUrl: z.string().max(2000) })).query((): { url: string } => {
    throw new ApiError('NOT_IMPLEMENTED');
  }),

  disconnect: keeper.mutation(() => ({ success: true })),

  settings: reader.query(({ ctx, input }): BackupSettingsAnswer => {
    const { store } = ctx.services;
    return {
      ...backupSettingsOf(store).read(input.organizationId),
      drive: null,
      isCopying: copiesInWork(store).isCopying(input.organizationId),
    };
  }),

  saveSettings: keeper
    .input(
      z.object({
        interval: z.enum(enums.backup_schedule_interval).nullable(),
        destination: z.enum(enums.backup_destination_type),
        retention: z.object({
          policy: z.enum(enums.backup_retention_policy),
          count: z.number().int().min(1).max(10_000),
          days: z.number().int().min(1).max(10_000),
        }),
      }),
    )
    .mutation(({ ctx, input: { organizationId, ...settings } }) => {
      backupSettingsOf(ctx.services.store).save(organizationId, settings);
      return { success: true };
    }),

  /** Answers when the copy is there. Who asks meanwhile gets the same one. */
  run: keeper
    .input(z.object({ destination: z.enum(['download', 'google_drive']) }))
    .mutation(async ({ ctx, input }): Promise<{ success: true; downloadUrl?: string }> => {
      const { userId } = ctx.session;
      const isDownload = input.destination === 'download';
      const backupId = await makeBackup(ctx.services, {
        organizationId: input.organizationId,
        destination: isDownload ? 'supabase_storage' : 'google_drive',
        trigger: 'manual',
        userId,
      });
      if (!isDownload) return { success: true };
      return { success: true, downloadUrl: downloadAddress(ctx.services, { backupId, userId, origin: ctx.origin }) };
    }),

  download: keeper.input(z.object({ backupId: z.string() })).mutation(({ ctx, input }): { url: string } => {
    const backup = ctx.services.rows.read('backup_records', input.backupId);
    const isHere = backup?.organization_id === input.organizationId && backup.download_available;
    if (!isHere) throw new ApiError('NOT_FOUND', {}, GONE);
    const { userId } = ctx.session;
    return { url: downloadAddress(ctx.services, { backupId: backup.id, userId, origin: ctx.origin }) };
  }),
});
