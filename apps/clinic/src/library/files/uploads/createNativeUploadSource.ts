import type { FileSystem } from '#/device/files/UserFiles';
import { manifestKey } from '../manifestKey';
import type { FileRecord } from '../vocabulary';

type StagedFile = Pick<FileRecord, 'id' | 'collection'>;

export type UploadSource = {
  /** 0 when there are no bytes. */
  size(file: StagedFile): Promise<number>;
  /** The path for the uploader of `device/transfers`; null when there are no bytes. */
  resolvePath(file: StagedFile): Promise<string | null>;
};

/** The bytes that were staged for an upload. */
export const createNativeUploadSource = (attachments: Pick<FileSystem, 'stat' | 'path'>): UploadSource => ({
  size: async ({ collection, id }) => (await attachments.stat(manifestKey(collection, id)))?.size ?? 0,
  resolvePath: async ({ collection, id }) => {
    const key = manifestKey(collection, id);
    return (await attachments.stat(key)) ? attachments.path(key) : null;
  },
});
