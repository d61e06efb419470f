/*
 * Builds a stage that generates a thumbnail, stores it and records its path, type and dimensions
 * in the patch. A missing source or an earlier abort rejects; later failures become a failed
 * status, so the stages that follow still run.
 */
import { abortError } from '#/utils/abortError';
import { type FileRecord, type FileThumbnail, ThumbnailStatus } from '../vocabulary';
import { type PipelineSource, type PipelineStage, sourceOf } from './runPipeline';

type Thumbnail = Pick<FileThumbnail, 'mimeType' | 'width' | 'height'>;

/** Adds a thumbnail. If that fails, the file is uploaded all the same: only an abort ends the transfer. */
export const createThumbnailStage = <Made extends Thumbnail>({
  generator,
  store,
}: {
  generator: { generate(from: { source: PipelineSource; mimeType: string | null }): Promise<Made | null | undefined> };
  /** Resolves with the thumbnail's path. */
  store: { put(made: { file: FileRecord; thumbnail: Made }): Promise<string> };
}): PipelineStage => ({
  name: 'thumbnail',
  run: async (context) => {
    const { file, signal, patch } = context;
    const source = sourceOf(context, 'thumbnail');
    if (signal.aborted) throw abortError('thumbnail stage aborted');
    try {
      const thumbnail = await generator.generate({ source, mimeType: file.mimeType });
      // Having no thumbnail to offer isn't a failure, so the status stays as it was.
      if (!thumbnail) return;
      const storagePath = await store.put({ file, thumbnail });
      const { mimeType, width, height } = thumbnail;
      patch.thumbnail = { storagePath, mimeType, width, height, generationStatus: ThumbnailStatus.Succeeded };
    } catch (error) {
      // The signal is looked at as well, since an abort may surface as an error with another name.
      if (signal.aborted || (error as Partial<Error> | null)?.name === 'AbortError') throw error;
      // An earlier thumbnail keeps its path and dimensions; only the status changes.
      patch.thumbnail = { ...(patch.thumbnail ?? file.thumbnail), generationStatus: ThumbnailStatus.Failed };
    }
  },
});
