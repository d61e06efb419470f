import type { ImageBucket } from '../library/images/IMAGE_BUCKET_WIDTHS';
import { useProfilePictureUrl } from '../library/images/useProfilePictureUrl';
import { PlainImage } from './plain/PlainImage';
import { SensitiveMedia } from './sensitive/SensitiveText';

type Look = {
  /** Size and shape. */
  className?: string;
  testID?: string;
};

/** The picture at an address that is known; `ProfileImage` looks it up. */
export const ProfilePicture = ({ uri, className, testID }: Look & { uri: string }) => (
  <SensitiveMedia className={className}>
    <PlainImage uri={uri} className="h-full w-full" testID={testID} />
  </SensitiveMedia>
);

/** A person's picture, and nothing where there is none. */
export function ProfileImage({ userId, bucket, ...look }: Look & { userId: string | null; bucket?: ImageBucket }) {
  const [{ uri }] = useProfilePictureUrl(userId, bucket);
  return <ProfilePicture uri={uri} {...look} />;
}
