import { spokenGenderOf } from '@quorvelane/domain/spokenGender';
import type { FormApi, Mutator } from 'final-form';
import { useRef } from 'react';
import { FORM_ERROR, type FormValues } from '#/components/forms/fieldKit/EnhancedForm';
import { showToast } from '#/components/toast';
import { removePicture } from '#/device/images';
import { useLiveSuspenseQuery, useSystem } from '#/library/data/liveQueries';
import { explainFailure } from '#/library/explainFailure';
import { getOrCreateSessionId } from '#/library/files/getOrCreateSessionId';
import { prepareAvatarUpload } from '#/library/images/avatarImage';
import { EMPTY_IMAGE } from '#/library/images/EMPTY_IMAGE';
import { resizeImage } from '#/library/images/resizeImage';
import { useProfilePictureUrl } from '#/library/images/useProfilePictureUrl';
import { createLogger } from '#/library/logging/createLogger';
import { createBuildProfileQuery } from '#/library/user/queries';
import { useUser } from '#/library/user/userContext';
import { type ProfileFormValues, submitProfile } from './submitProfile';

const logger = createLogger('LocalProfileForm');

/** Shows the device's copy in place of the picture that was saved. Nobody has entered it: the form stays saved. */
const showStoredCopy: Mutator<FormValues> = ([copy], state, { changeValue }) => {
  const saved = state.formState.lastSubmittedValues;
  changeValue(state, 'image', (image) => (image === saved?.image ? copy : image));
  state.formState.lastSubmittedValues = { ...saved, image: copy };
};
const mutators = { showStoredCopy };

/** The values and the submit function of the profile's form. Both use the device's database, and so work offline. */
export const useLocalProfileForm = () => {
  const { db, ensureDocuments } = useSystem();
  const { userId } = useUser();
  const [profile] = useLiveSuspenseQuery(createBuildProfileQuery(userId), 'user:own-profile').data;
  const [picture] = useProfilePictureUrl(userId, 'lg');
  /** The picture that was saved last: the profile is read anew a little later. */
  const storedUri = useRef<string>(undefined);
  const hasPicture = Boolean(profile?.avatar_file_id) && picture !== EMPTY_IMAGE;

  const initialValues: ProfileFormValues = {
    firstName: profile?.first_name ?? '',
    lastName: profile?.last_name ?? '',
    gender: spokenGenderOf(profile?.gender),
    title: (profile?.title as ProfileFormValues['title'] | undefined) ?? null,
    // Not null, which stands for a removal: one that is pressed while a new picture is saved must outlast its arrival.
    image: hasPicture ? { uri: picture.uri } : undefined,
  };

  const onSubmit = async (typed: FormValues, form: FormApi<FormValues>) => {
    if (!profile) return undefined;
    const { image, ...values } = typed as ProfileFormValues;
    try {
      const formerUri = form.getState().initialValues?.image?.uri;
      const isSamePicture = image !== null && [undefined, formerUri, storedUri.current].includes(image?.uri);
      const prepared =
        image && !isSamePicture ? await prepareAvatarUpload(image.uri, image.mimeType, resizeImage) : null;
      const getSessionId = () => getOrCreateSessionId(userId);
      const owner = { db, userId, getSessionId, ensureDocuments };
      const stored = await submitProfile(owner, values, isSamePicture ? undefined : prepared);
      if (stored || image === null) {
        // The stored copy becomes the current picture, so that saving again doesn't upload it a second time.
        storedUri.current = stored ?? undefined;
        form.mutators.showStoredCopy?.(stored ? { uri: stored } : undefined);
        for (const copy of [image, prepared]) if (copy) removePicture(copy.uri);
      }
      showToast({ id: 'profile-saved', text: 'حُفظت التغييرات', tone: 'success' });
      return undefined;
    } catch (error) {
      logger.error('Failed to save profile', error);
      return { [FORM_ERROR]: explainFailure(error, 'تعذّر حفظ التغييرات') };
    }
  };
  return { initialValues, onSubmit, mutators };
};
