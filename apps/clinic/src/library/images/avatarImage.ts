/** The width of profile pictures that are uploaded, in pixels. */
export const AVATAR_MASTER_WIDTH = 512;
export const AVATAR_MASTER_QUALITY = 0.8;

export type AvatarPicture = { uri: string; mimeType?: string };
type Resize = (uri: string, width: number, quality: number) => Promise<AvatarPicture | null>;

/** The picture to upload: a smaller copy, or the picked one where the device can't make it smaller. */
export const prepareAvatarUpload = async (
  uri: string,
  mimeType: string | undefined,
  resize: Resize,
): Promise<AvatarPicture> => {
  const resized = await resize(uri, AVATAR_MASTER_WIDTH, AVATAR_MASTER_QUALITY).catch(() => null);
  return resized?.uri ? { uri: resized.uri, mimeType: resized.mimeType } : { uri, mimeType };
};
