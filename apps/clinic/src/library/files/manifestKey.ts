/** Where a file lies among those of its user (`device/files`), whether it was staged for an upload or downloaded. */
export const manifestKey = (collection: string, fileId: string) => `${collection}/${fileId}`;
