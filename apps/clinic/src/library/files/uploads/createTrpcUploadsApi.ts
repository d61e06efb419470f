import { type FileCall, fileCall, type Procedure } from '../fileCall';
import { UploadApiError } from './UploadApiError';

/** Presigned URLs for the whole file, or for each of its parts. */
export type UploadPlan =
  | { mode: 'single'; url: string }
  | { mode: 'multipart'; uploadId: string; key: string; partSize: number; parts: { url: string }[] };

type Init = { fileId: string; sizeBytes: number; contentType: string; inSmallParts?: boolean };
type Open = { fileId: string; uploadId: string };

export type UploadsApi = {
  init: FileCall<Init, UploadPlan>;
  complete: FileCall<Open, unknown>;
  abort: FileCall<Open, unknown>;
};

/** The part of the API's client that is needed here. */
type UploadsClient = {
  uploads: { init: Procedure<Init, UploadPlan>; complete: Procedure<Open, unknown>; abort: Procedure<Open, unknown> };
};

export const createTrpcUploadsApi = ({ uploads }: UploadsClient): UploadsApi => ({
  init: fileCall('uploads-api', uploads.init, UploadApiError),
  complete: fileCall('uploads-api', uploads.complete, UploadApiError),
  abort: fileCall('uploads-api', uploads.abort, UploadApiError),
});
