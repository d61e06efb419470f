import type { CollectionConfig } from '../CollectionConfig';
import { toTransferReport } from '../transferRules';
import { runPipeline } from './runPipeline';
import type { RunRequest, RunResult } from './Uploader';

/** One attempt at a download: the collection's plugin fetches the file, then the collection's stages read it. */
export class Downloader {
  constructor(private readonly config: CollectionConfig) {}

  async execute({ file, source, signal, onProgress }: RunRequest): Promise<RunResult> {
    const { id: collection, pipeline, downloadPlugin } = this.config;
    const report = toTransferReport(await downloadPlugin.download({ file, collection, signal, onProgress }));
    const hasArrived = report.outcome === 'success';
    return { ...report, filePatch: hasArrived ? await runPipeline(pipeline.download, file, source, signal) : {} };
  }
}
