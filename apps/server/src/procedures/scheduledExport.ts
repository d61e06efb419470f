/*
 * Lets members of a clinic link a Google Drive, choose when and where copies of its data are made,
 * start one at once and download it. Two guards stand in front: `reader` asks for a permission in
 * the organization, and `keeper` adds a recent second factor. `settings` is the one procedure that
 * stops at `reader`. A download ends in an address made for one backup and the caller's session.
 */
import { Constants } from '@quorvelane/domain/enums';
import { z } from 'zod';
import { userName } from '../audit/relatedNames.ts';
import { type BackupSettings, backupSettingsOf } from '../backups/backupSettings.ts';
import { copiesInWork } from '../backups/copiesInWork.ts';
import { downloadAddress } from '../backups/downloadRoute.ts';
import { DRIVE_CONSENT_PATH, driveRequest } from '../backups/driveConsentRoute.ts';
import { disconnectDrive, findDrive } from '../backups/driveLinks.ts';
import { makeBackup, requireDrive } from '../backups/makeBackup.ts';
import { provideFile } from '../backups/provideFile.ts';
import { consentAddress } from '../googleConsent/makeConsentRoute.ts';
import { ApiError } from './ApiError.ts';
import { member, router } from './base.ts';
import { requireRecentFactor } from './secondFactor.ts';

/**
 * The stored settings together with the state of the moment; `drive` is null as long as no account
 * is linked.
 */
export type BackupSettingsAnswer = BackupSettings & {
  /** The connected account of Google, and the member who connected it. */
  drive: { address: string; connectedBy: string | null; needsConsent: boolean } | null;
  /**
   * Whether a copy for this organization is in work at the time of the answer.
   */
  isCopying: boolean;
};

const enums = Constants.public.Enums;

/**
 * Needs no recent second factor: the settings say nothing of patients, and the page polls them while a copy is made.
 */
const reader = member('org_backups.read');
/**
 * Built on `reader`, so the permission is checked first. The factor check throws when it fails,
 * and `next` is then not reached; it lets pass whoever has no verified second factor.
 */
const keeper = reader.use(({ ctx, next }) => {
  requireRecentFactor(ctx.services, ctx.session);
  return next();
});

/**
 * Tells the user that this copy can no longer be downloaded.
 */
const GONE = 'لم تعد هذه النسخة متاحة للتحميل.';

/** The clinic's own copies of its data. */
export const scheduledExportRouter = router({
  getConnectUrl: keeper.input(z.object({ redirectUrl: z.string().max(2000) })).query(({ ctx, input }) => ({
    url: consentAddress(ctx.services, {
      redirectUrl: input.redirectUrl,
      path: DRIVE_CONSENT_PATH,
      purpose: 'drive_link',
      subject: driveRequest(input.organizationId, ctx.session.userId),
      origin: ctx.origin,
    }),
  })),

  disconnect: keeper.mutation(({ ctx, input }) => {
    disconnectDrive(ctx.services, input.organizationId);
    return { success: true };
  }),

  settings: reader.query(({ ctx, input }): BackupSettingsAnswer => {
    const { store, rows } = ctx.services;
    // A linked account may still need a new consent. That flag is stored as a number, so it is
    // compared with 1 to answer a boolean.
    const drive = findDrive(ctx.services, input.organizationId);
    return {
      ...backupSettingsOf(store).read(input.organizationId),
      drive: drive
        ? {
            address: drive.email,
            connectedBy: userName(rows, drive.user_id),
            needsConsent: drive.needs_consent === 1,
          }
        : null,
      isCopying: copiesInWork(store).isCopying(input.organizationId),
    };
  }),

  /** Replaces only the settings that are given: a colleague may have changed the others. */
  saveSettings: keeper
    .input(
      z.object({
        interval: z.enum(enums.backup_schedule_interval).nullable().optional(),
        destination: z.enum(enums.backup_destination_type).optional(),
        retention: z
          .object({
            policy: z.enum(enums.backup_retention_policy),
            count: z.number().int().min(1).max(10_000),
            days: z.number().int().min(1).max(10_000),
          })
          .optional(),
      }),
    )
    .mutation(({ ctx, input }) => {
      const { organizationId, interval, destination, retention } = input;
      const settings = backupSettingsOf(ctx.services.store);
      // Read for the fields that the input leaves out. No `await` stands between this and the
      // save, so no other request to this process can change the settings in between.
      const before = settings.read(organizationId);
      // For `interval` null is a value of its own, so only undefined keeps the old one: `{
      // interval: null }` stores null, while `{}` changes nothing. The other two can't be null, so
      // `??` is enough. `retention` is replaced as a whole, with policy, count and days together.
      settings.save(organizationId, {
        interval: interval === undefined ? before.interval : interval,
        destination: destination ?? before.destination,
        retention: retention ?? before.retention,
      });
      return { success: true };
    }),

  /** Answers once the copy is made. Calls that come meanwhile share it. */
  run: keeper
    .input(z.object({ destination: z.enum(['download', 'google_drive']) }))
    .mutation(async ({ ctx, input }): Promise<{ success: true; downloadUrl?: string }> => {
      const { session } = ctx;
      const isDownload = input.destination === 'download';
      // Stands before `makeBackup`, so that if it throws, no copy has been started.
      if (!isDownload) requireDrive(ctx.services, input.organizationId);
      // The input's 'download' is no destination of the store's own and becomes 'supabase_storage'
      // here. 'manual' tells this copy from others by its trigger.
      const backupId = await makeBackup(ctx.services, {
        organizationId: input.organizationId,
        destination: isDownload ? 'supabase_storage' : 'google_drive',
        trigger: 'manual',
        userId: session.userId,
      });
      // A copy on the Drive has no address to hand out.
      if (!isDownload) return { success: true };
      return { success: true, downloadUrl: downloadAddress(ctx.services, { backupId, session, origin: ctx.origin }) };
    }),

  download: keeper
    .input(z.object({ backupId: z.string() }))
    .mutation(async ({ ctx, input: { organizationId, backupId } }): Promise<{ url: string }> => {
      // Awaited before the address is made, so nobody gets a link to a file that could not be
      // provided. The organization goes along with the id that the caller sent.
      if (!(await provideFile(ctx.services, organizationId, backupId))) throw new ApiError('NOT_FOUND', {}, GONE);
      const { session } = ctx;
      return { url: downloadAddress(ctx.services, { backupId, session, origin: ctx.origin }) };
    }),
});
