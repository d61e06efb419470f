/*
 * Saves what the user said about themselves at the end of the wizard. The photo and the profile
 * travel separately: a failed photo is logged and forgotten, while a failed profile rejects and
 * reaches the caller.
 */
import { trpc } from '#/library/api/trpc';
import { prepareAvatarUpload } from '#/library/images/avatarImage';
import { resizeImage } from '#/library/images/resizeImage';
import { createLogger } from '#/library/logging/createLogger';
import type { OnboardingValues } from '../form/onboardingForm';

const logger = createLogger('OnboardingProfile');

export type SavedProfile = Pick<OnboardingValues, 'firstName' | 'lastName' | 'gender' | 'title'>;

/**
 * Tells a photo that is already stored from one just picked on the device, which alone needs an
 * upload.
 */
const isOnServer = (uri: string) => /^https?:/i.test(uri);

/**
 * Three steps in a fixed order: announce size and type, PUT the bytes to the returned address,
 * then confirm by the file's id.
 */
const sendPhoto = async (image: NonNullable<OnboardingValues['image']>) => {
  const photo = await prepareAvatarUpload(image.uri, image.mimeType, resizeImage);
  const contentType = photo.mimeType ?? 'image/jpeg';
  const bytes = await (await fetch(photo.uri)).arrayBuffer();
  const { fileId, url } = await trpc.profile.initAvatarUpload.mutate({ sizeBytes: bytes.byteLength, contentType });
  const reply = await fetch(url, { method: 'PUT', headers: { 'content-type': contentType }, body: bytes });
  // fetch doesn't reject on an HTTP error status, so without this line a refused upload would be
  // confirmed.
  if (!reply.ok) throw new Error(`avatar PUT failed: ${reply.status}`);
  await trpc.profile.completeAvatarUpload.mutate({ fileId });
};

/** Uploads the user's photo. A failure is only logged: it must not keep anybody from their clinic. */
const uploadAvatar = async (image: OnboardingValues['image']) => {
  if (!image?.uri || isOnServer(image.uri)) return;
  await sendPhoto(image).catch((error) => logger.error('Failed to upload profile image', error));
};

/** Stores the user's profile if it differs from the server's, and their photo. */
export const submitOnboardingProfile = async (values: OnboardingValues, saved: SavedProfile): Promise<void> => {
  // Started first so that it runs alongside the profile. It catches its own failures, so it can't
  // reject unnoticed if the request below throws.
  const photo = uploadAvatar(values.image);
  const firstName = values.firstName.trim();
  const lastName = values.lastName.trim();
  const { gender, title } = values;
  const isSame =
    firstName === saved.firstName && lastName === saved.lastName && gender === saved.gender && title === saved.title;
  // The form's '' for an unanswered gender or title is sent as null.
  if (!isSame) await trpc.profile.upsert.mutate({ firstName, lastName, gender: gender || null, title: title || null });
  await photo;
};
