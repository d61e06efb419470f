/*
 * Builds a stage that lets the given extractor read the source, and merges what it finds over the
 * metadata known so far. An error of the extractor ends the pipeline.
 */
import type { FileMetadata } from '../vocabulary';
import { type PipelineSource, type PipelineStage, sourceOf } from './runPipeline';

type Extract = (from: { source: PipelineSource; mimeType: string | null }) => Promise<Partial<FileMetadata>>;

/** Undefined values leave the known ones; null replaces them. */
const mergeMetadata = (known: FileMetadata, found: Partial<FileMetadata>): FileMetadata => ({
  ...known,
  ...Object.fromEntries(Object.entries(found).filter(([, value]) => value !== undefined)),
});

export const createMetadataStage = ({ extract }: { extract: Extract }): PipelineStage => ({
  name: 'metadata',
  run: async (context) => {
    const { file, patch } = context;
    const found = await extract({ source: sourceOf(context, 'metadata'), mimeType: file.mimeType });
    // What an earlier stage patched comes before the file's own metadata as the base of the merge.
    // An empty result leaves the patch as it was.
    if (Object.keys(found).length) patch.metadata = mergeMetadata(patch.metadata ?? file.metadata, found);
  },
});
