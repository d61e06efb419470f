/** What `deviceFiles.test.ts` puts into its pages, without the application around it. */
export { openUserFiles, purgeAttachmentsForUser } from '../../apps/clinic/src/device/files/index.web.ts';
export { describeFile } from '../../apps/clinic/src/device/pickFile/describeFile.ts';
export { runInOneTab } from '../../apps/clinic/src/device/tabs/index.web.ts';
export { backgroundDownloader, cloudUploader } from '../../apps/clinic/src/device/transfers/index.web.ts';
