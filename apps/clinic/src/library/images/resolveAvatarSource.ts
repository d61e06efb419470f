type PictureAccess = {
  /** The address of the copy on this device. */
  cachedUri(fileId: string): Promise<string | null>;
  requestDownload(fileId: string): Promise<unknown>;
  /** A presigned URL at the server. */
  sign(fileId: string): Promise<string | null>;
};

const orNull = async (find: () => Promise<string | null>) => {
  try {
    return (await find()) || null;
  } catch {
    return null;
  }
};

/** The address of a picture: of its copy on this device or, until that is downloaded, at the server. */
export const resolveAvatarSource = async (
  fileId: string,
  { cachedUri, requestDownload, sign }: PictureAccess,
): Promise<string | null> => {
  const kept = await orNull(() => cachedUri(fileId));
  if (kept) return kept;
  void orNull(async () => {
    await requestDownload(fileId);
    return null;
  });
  return orNull(() => sign(fileId));
};
