/** The key of a file in its user's `UserFiles.attachments`, whether it was staged for an upload or downloaded. */
export const manifestKey = (collection: string, fileId: string) => `${collection}/${fileId}`;
